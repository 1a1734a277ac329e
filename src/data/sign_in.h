#pragma once

#include "engine/json/json.h"

namespace data {

/// A request to sign in with an account from another service. Contains a secret token, so never log it.
struct AuthSignInRequest {
  std::string AuthProvider;
  std::string ProviderToken;

  JSON(AuthProvider, ProviderToken)
};

struct TokenResponse {
  std::string Token;
  std::string RefreshToken;
  std::int64_t PlayerId = 0;
  bool AccountRestored = false;  // the player had deleted the account

  JSON(Token, RefreshToken, PlayerId, AccountRestored)
};

struct RefreshTokenRequest {
  std::string Token;
  std::string RefreshToken;

  JSON(Token, RefreshToken)
};

/// The player's ids at other services. They are unset or empty for services that are not linked.
struct PlayerProviderBindings {
  std::optional<std::int64_t> VkId;
  std::optional<std::int64_t> OkId;
  std::string YandexId;
  std::optional<std::int64_t> TelegramId;
  std::string GooglePlayId;
  std::string AppleId;

  JSON(VkId, OkId, YandexId, TelegramId, GooglePlayId, AppleId)
};

enum class BanType { Warning = 0, Ban = 1 };

struct PlayerBanResponse {
  data::BanType BanType = data::BanType::Warning;
  std::optional<json::Date> EndDate;  // none for a permanent ban
  std::string ReasonKey;              // reasons to show to the player, separated by semicolons
  std::optional<std::int64_t> PlayerId;

  JSON(BanType, EndDate, ReasonKey, PlayerId)
};

/// Sent when the player is banned from the global chat.
struct PlayerBannedNotification {
  std::optional<std::int64_t> BanEndTimestamp;  // in milliseconds
  bool IsPermanent = false;

  JSON(BanEndTimestamp, IsPermanent)
};

}  // namespace data
