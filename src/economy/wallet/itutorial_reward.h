#pragma once

#include "client.h"
#include "data/resources.h"
#include "engine/core/task.h"

namespace client {

/// Hands over what players get for having learned the game.
class ITutorialReward {
 public:
  virtual ~ITutorialReward() = default;

  /// Ends when the player has taken it.
  virtual Task<> Show(data::ResourceUpdateMessage message) = 0;
};

}  // namespace client
