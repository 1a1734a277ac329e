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

/// What concerns the whole application: beginning anew, leaving an account, being turned away, and the end.
class IApplicationServices {
 public:
  virtual ~IApplicationServices() = default;

  /// Ends all that runs, at the end of the frame, and begins anew.
  virtual void Reset() = 0;

  virtual void Logout() = 0;
  virtual void SwitchAccount(const std::string& token, const std::string& refreshToken) = 0;

  virtual void ShowBanScreen(const data::PlayerBanResponse& ban) = 0;
  virtual void HandleForbidResponse(const data::PlayerForbidResponse& forbid) = 0;

  /// Listeners are awaited one after the other before the application ends. They go with their owners.
  virtual void AddQuitListener(Object& owner, std::function<Task<>()> listener) = 0;
  virtual void Quit() = 0;
};

}  // namespace client
