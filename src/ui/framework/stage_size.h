#pragma once

#include <algorithm>

#include "client.h"

namespace client {

/// How many units the stage has on a screen, or a part of one. It is as wide as on a phone; where a phone would be
/// higher, it gets wider instead. So templates always have this width and this height, at least.
inline Point StageSize(Point pixels) {
  constexpr Point Least{1080, 1920};
  float pixelsPerUnit = std::min(pixels.x / Least.x, pixels.y / Least.y);
  return {pixels.x / pixelsPerUnit, pixels.y / pixelsPerUnit};
}

}  // namespace client
