#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// How many frames a second the screen gets at most.
struct FrameRate : Service {
  double perSecond = 60;
};

}  // namespace client
