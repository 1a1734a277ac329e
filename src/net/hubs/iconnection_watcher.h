#pragma once

#include "client.h"
#include "engine/core/event.h"

namespace client {

/// Notices when a connection that the player needs has been missing for a while.
class IConnectionWatcher {
 public:
  virtual ~IConnectionWatcher() = default;

  Event<> ConnectionLost;
};

}  // namespace client
