#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// How many frames a second the screen gets at most. Where nothing changes there are fewer, unless somebody needs all.
struct FrameRate : Service {
  double perSecond = 60;
  int needed = 0;  // by so many
};

}  // namespace client
