#pragma once

#include <algorithm>
#include <cmath>

#include "client.h"

namespace client {

/// Returns the part of the screen that the client uses: all of it, or the middle if the screen is wider than an upright
/// tablet.
inline Rect ComputeViewport(Point screenSize) {
  constexpr float MaxAspectRatio = 0.75f;  // width divided by height
  float width = std::min(screenSize.x, std::round(screenSize.y * MaxAspectRatio));
  return {std::round((screenSize.x - width) / 2), 0, width, screenSize.y};
}

/// Returns the size of the stage in units, for a screen or a part of it in pixels. It is at least MinSize in both
/// directions, so that templates can rely on that space.
inline Point StageSize(Point sizeInPixels) {
  constexpr Point MinSize{1080, 1920};
  float pixelsPerUnit = std::min(sizeInPixels.x / MinSize.x, sizeInPixels.y / MinSize.y);
  return {sizeInPixels.x / pixelsPerUnit, sizeInPixels.y / pixelsPerUnit};
}

}  // namespace client
