/*
 * Computes a pose afresh from both end poses and the progress, keeping no state between calls, so
 * the path adapts when the target moves.
 */
#include "flight.h"

namespace scene {

Pose Trajectory::operator()(const Pose& from, const Pose& to, float progress) const {
  std::size_t lastIndex = bends.size() + 1;
  auto pointAt = [&](std::size_t i) {  // the start, the bends and the end
    if (i == 0) {
      return from.position;
    }
    if (i == lastIndex) {
      return to.position;
    }
    const Bend& bend = bends[i - 1];
    // From x = 0 to x = 10, a bend with progress 0.5 and offset z = 3 lies at x = 5, z = 3.
    return from.position + (to.position - from.position) * bend.progress + bend.offset;
  };
  Vector position = PointAlong(lastIndex, pointAt, positionEasing(progress), pathShape);
  // Uses the raw progress, so positionEasing does not shift the timing of the extra height.
  position.z += lift(progress);
  Rotation rotation = Mix(from.rotation, to.rotation, rotationEasing(progress));
  float scale = std::lerp(from.scale, to.scale, scaleEasing(progress)) * growth(progress);
  return {position, rotation, scale};
}

}  // namespace scene
