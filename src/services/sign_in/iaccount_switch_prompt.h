#pragma once

#include <functional>

#include "client.h"
#include "engine/core/task.h"

namespace data {
struct PlayerPublic;
}  // namespace data

namespace client {

struct OperationResult;

/// Asks the player whether to switch to another of their accounts.
class IAccountSwitchPrompt {
 public:
  virtual ~IAccountSwitchPrompt() = default;

  /// Calls `switchAccount` if the player agrees, and blocks all other input until it completes. If it succeeds, the
  /// client resets.
  virtual void Show(const data::PlayerPublic& anotherProfile, std::function<Task<OperationResult>()> switchAccount) = 0;
};

}  // namespace client
