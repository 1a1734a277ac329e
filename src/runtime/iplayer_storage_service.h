#pragma once

#include <optional>
#include <string>

namespace client {

/// What the start, the network and the account need of the player's save. The tokens are not in a file but in the
/// protected store of the device.
class IPlayerStorageService {
 public:
  virtual ~IPlayerStorageService() = default;

  virtual std::string Token() const = 0;  // empty if there is none, as are the others
  virtual std::string RefreshToken() const = 0;
  virtual void SetTokens(const std::string& token, const std::string& refreshToken) = 0;

  virtual std::string UsedLegacyAccessToken() const = 0;
  virtual void SetUsedLegacyAccessToken(const std::string& token) = 0;
  virtual std::string UsedLegacyAccessTokenUserId() const = 0;
  virtual void SetUsedLegacyAccessTokenUserId(const std::string& id) = 0;

  virtual std::optional<std::string> SelectedLanguage() const = 0;
  virtual void SetSelectedLanguage(const std::optional<std::string>& language) = 0;

  /// Begins a new save, without tokens.
  virtual void Clear() = 0;
};

}  // namespace client
