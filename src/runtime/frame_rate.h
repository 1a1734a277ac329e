#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// The maximum frame rate. When nothing on the screen changes, the client draws fewer frames. To prevent this,
/// increment `fullRateRequests`, and decrement it afterwards.
struct FrameRate : Service {
  double maxPerSecond = 60;
  int fullRateRequests = 0;
};

}  // namespace client
