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

/// Actions that affect the whole application, such as switching accounts or quitting.
class IApplicationServices {
 public:
  virtual ~IApplicationServices() = default;

  /// Restarts the client within the same process, at the end of the frame. Only services that belong to the device keep
  /// their state.
  virtual void Reset() = 0;

  virtual void Logout() = 0;
  virtual void SwitchAccount(const std::string& token, const std::string& refreshToken) = 0;

  virtual void ShowBanScreen(const data::PlayerBanResponse& ban) = 0;
  virtual void HandleForbidResponse(const data::PlayerForbidResponse& forbid) = 0;

  /// Adds a function to run before the application quits. The functions run one after another. They are removed when
  /// their `owner` is destroyed.
  virtual void AddQuitListener(Object& owner, std::function<Task<>()> listener) = 0;
  virtual void Quit() = 0;
};

}  // namespace client
