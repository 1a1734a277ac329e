#pragma once

#include "client.h"
#include "engine/core/event.h"

namespace client {

/// Notifies listeners when the player has been without a required server connection for a while.
class IConnectionWatcher {
 public:
  virtual ~IConnectionWatcher() = default;

  Event<> ConnectionLost;
};

}  // namespace client
