#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// The maximum frame rate of the screen. While nothing changes, fewer frames are drawn, unless `fullRateRequests` is
/// positive.
struct FrameRate : Service {
  double maxPerSecond = 60;
  int fullRateRequests = 0;
};

}  // namespace client
