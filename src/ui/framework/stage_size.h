#pragma once

#include <algorithm>
#include <cmath>

#include "client.h"

namespace client {

/// Returns the part of the screen that the client uses: all of it, or the middle if the screen is wider than an upright
/// tablet.
inline Rect ComputeViewport(Point pixels) {
  constexpr float MaxAspectRatio = 0.75f;  // as a fraction of the height
  float width = std::min(pixels.x, std::round(pixels.y * MaxAspectRatio));
  return {std::round((pixels.x - width) / 2), 0, width, pixels.y};
}

/// Returns the size of the stage in units, for a screen or a part of it in pixels. It is at least MinSize in both
/// directions, so that templates can rely on that space.
inline Point StageSize(Point pixels) {
  constexpr Point MinSize{1080, 1920};
  float pixelsPerUnit = std::min(pixels.x / MinSize.x, pixels.y / MinSize.y);
  return {pixels.x / pixelsPerUnit, pixels.y / pixelsPerUnit};
}

}  // namespace client
