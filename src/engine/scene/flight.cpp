#include "flight.h"

namespace scene {

Pose Trajectory::operator()(const Pose& from, const Pose& to, float progress) const {
  auto positionAt = [&](std::size_t i) {
    bool isBend = i > 0 && i <= bends.size();
    float fraction = isBend ? bends[i - 1].progress : i == 0 ? 0.0f : 1.0f;
    return from.position + (to.position - from.position) * fraction + (isBend ? bends[i - 1].offset : Vector());
  };
  Pose pose{PointAlong(bends.size() + 1, positionAt, positionEasing(progress), path),
            Mix(from.rotation, to.rotation, rotationEasing(progress)),
            std::lerp(from.scale, to.scale, scaleEasing(progress)) * growth(progress)};
  pose.position.z += lift(progress);
  return pose;
}

}  // namespace scene
