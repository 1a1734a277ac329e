#pragma once

#include <functional>
#include <string>

#include "client.h"
#include "engine/core/scope.h"

namespace data {
struct PlayerBanResponse;
struct PlayerForbidResponse;
}  // namespace data

namespace client {

/// Application-wide actions: resetting the client, switching accounts, handling bans and quitting.
class IApplicationServices {
 public:
  virtual ~IApplicationServices() = default;

  /// Restarts the client at the end of the frame. Only the services of the device keep their state.
  virtual void Reset() = 0;

  virtual void Logout() = 0;
  virtual void SwitchAccount(const std::string& token, const std::string& refreshToken) = 0;

  virtual void ShowBanScreen(const data::PlayerBanResponse& ban) = 0;
  virtual void HandleForbidResponse(const data::PlayerForbidResponse& forbid) = 0;

  /// Adds a listener that runs before the application quits. Listeners run one after another, and are removed when
  /// `owner` is destroyed.
  virtual void AddQuitListener(Object& owner, std::function<Task<>()> listener) = 0;
  virtual void Quit() = 0;
};

}  // namespace client
