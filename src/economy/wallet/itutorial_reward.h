#pragma once

#include "client.h"
#include "data/resources.h"
#include "engine/core/task.h"

namespace client {

/// Shows the reward for completing the tutorial.
class ITutorialReward {
 public:
  virtual ~ITutorialReward() = default;

  /// Completes when the player has collected the reward.
  virtual Task<> Show(data::ResourceUpdateMessage message) = 0;
};

}  // namespace client
