#pragma once

#include "accounts.h"
#include "data/sign_in.h"
#include "service_settings.h"
#include "tokens.h"

namespace service {

/// The sessions of signed-in players. Each has a short-lived access token, and a refresh token to renew both.
class Sessions {
 public:
  Sessions(Database& database, const ServiceSettings& settings);

  data::TokenResponse Start(std::int64_t player);

  /// Returns a new pair of tokens. The old pair stays valid until the new one is used, in case the response gets lost.
  data::TokenResponse Refresh(const data::RefreshTokenRequest& oldTokens);

  /// Returns the claims of an access token. Throws ApiError if it is invalid or the player is locked out.
  Claims Authenticate(std::string_view token);

  void EndAll(std::int64_t player);

 private:
  /// Throws ApiError with the reason if the player isn't allowed to play, for example because of a ban.
  void ThrowIfLockedOut(std::int64_t player);

  data::TokenResponse MakeTokens(std::int64_t player, std::int64_t session, const std::string& refreshToken) const;

  Database& _database;
  const ServiceSettings& _settings;
  Tokens _tokens;
};

}  // namespace service
