#pragma once

#include "client.h"
#include "engine/core/task.h"

namespace data {
struct PlayerPublic;
}  // namespace data

namespace client {

/// Shows players an account that they have had before, and asks whether they want to go on with it.
class IAnotherAccountQuestion {
 public:
  virtual ~IAnotherAccountQuestion() = default;

  virtual Task<bool> Ask(data::PlayerPublic anotherProfile) = 0;
};

}  // namespace client
