#pragma once

#include <functional>

#include "client.h"
#include "engine/core/task.h"

namespace data {
struct PlayerPublic;
}  // namespace data

namespace client {

struct OperationResult;

/// Shows players an account that they have had before, and lets them go on with it.
class IAnotherAccountQuestion {
 public:
  virtual ~IAnotherAccountQuestion() = default;

  /// Nothing else can be done while `change` goes on. When that has worked, the client begins anew.
  virtual void Ask(const data::PlayerPublic& anotherProfile, std::function<Task<OperationResult>()> change) = 0;
};

}  // namespace client
