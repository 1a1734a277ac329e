#pragma once

#include "client.h"
#include "engine/core/event.h"

namespace client {

/// Notifies listeners when a connection that the player needs has been down for a while.
class IConnectionWatcher {
 public:
  virtual ~IConnectionWatcher() = default;

  Event<> ConnectionLost;
};

}  // namespace client
