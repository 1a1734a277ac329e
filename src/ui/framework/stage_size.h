#pragma once

#include <algorithm>
#include <cmath>

#include "client.h"

namespace client {

/// Returns the part of the screen that the client uses. This is the whole screen, or only its middle if the screen is
/// wider than that of a tablet in portrait mode.
inline Rect ComputeViewport(Point screenSize) {
  constexpr float MaxAspectRatio = 0.75f;  // width divided by height
  float width = std::min(screenSize.x, std::round(screenSize.y * MaxAspectRatio));
  return {std::round((screenSize.x - width) / 2), 0, width, screenSize.y};
}

/// Converts the size of the visible area from pixels to layout units. The result is never smaller than MinSize, so that
/// templates can rely on that much space.
inline Point StageSize(Point sizeInPixels) {
  constexpr Point MinSize{1080, 1920};
  float pixelsPerUnit = std::min(sizeInPixels.x / MinSize.x, sizeInPixels.y / MinSize.y);
  return {sizeInPixels.x / pixelsPerUnit, sizeInPixels.y / pixelsPerUnit};
}

}  // namespace client
