#pragma once

#include <algorithm>
#include <cmath>

#include "client.h"

namespace client {

/// Where the client is on a screen: all over it, or in the middle of one that is wider than a tablet held upright.
inline Rect FindView(Point pixels) {
  constexpr float Widest = 0.75f;  // of its height
  float width = std::min(pixels.x, std::round(pixels.y * Widest));
  return {std::round((pixels.x - width) / 2), 0, width, pixels.y};
}

/// How many units the stage has on a screen, or a part of one. It is as wide as on a phone; where a phone would be
/// higher, it gets wider instead. So templates always have this width and this height, at least.
inline Point StageSize(Point pixels) {
  constexpr Point Least{1080, 1920};
  float pixelsPerUnit = std::min(pixels.x / Least.x, pixels.y / Least.y);
  return {pixels.x / pixelsPerUnit, pixels.y / pixelsPerUnit};
}

}  // namespace client
