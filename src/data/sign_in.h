#pragma once

#include "engine/json/json.h"

namespace data {

/// Trades what another service knows the player by for a session. It is never logged.
struct AuthSignInRequest {
  std::string AuthProvider;
  std::string ProviderToken;

  JSON(AuthProvider, ProviderToken)
};

struct TokenResponse {
  std::string Token;
  std::string RefreshToken;
  std::int64_t PlayerId = 0;
  bool AccountRestored = false;  // the player had deleted it

  JSON(Token, RefreshToken, PlayerId, AccountRestored)
};

struct RefreshTokenRequest {
  std::string Token;
  std::string RefreshToken;

  JSON(Token, RefreshToken)
};

/// By what other services know the player. None or an empty text stands for one that is not bound.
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
  std::optional<json::Date> EndDate;  // none if it has no end
  std::string ReasonKey;              // of a text
  std::optional<std::int64_t> PlayerId;

  JSON(BanType, EndDate, ReasonKey, PlayerId)
};

/// Tells that the player may not write in the global chat.
struct PlayerBannedNotification {
  std::optional<std::int64_t> BanEndTimestamp;  // in milliseconds
  bool IsPermanent = false;

  JSON(BanEndTimestamp, IsPermanent)
};

}  // namespace data
