#pragma once

#include "accounts.h"
#include "data/sign_in.h"
#include "situation.h"
#include "tokens.h"

namespace service {

/// Who is signed in. A session has a token for calls, which soon expires, and one that buys the next pair.
class Sessions {
 public:
  Sessions(Database& database, const Situation& situation);

  data::TokenResponse Start(std::int64_t player);

  /// The old pair stays good until the new one has been used, for the answer may be lost.
  data::TokenResponse Renew(const data::RefreshTokenRequest& old);

  /// Says whose token it is, or refuses it.
  Claims Check(std::string_view token);

  void EndAll(std::int64_t player);

 private:
  /// Refuses a player who may not play, and says why.
  void CheckPlayer(std::int64_t player);

  data::TokenResponse MakeTokens(std::int64_t player, std::int64_t session, const std::string& renewal) const;

  Database& _database;
  const Situation& _situation;
  Tokens _tokens;
};

}  // namespace service
