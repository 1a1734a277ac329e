#include "flight.h"

namespace scene {

Pose Course::operator()(const Pose& from, const Pose& to, float share) const {
  auto place = [&](std::size_t i) {
    bool isBend = i > 0 && i <= bends.size();
    float along = isBend ? bends[i - 1].share : i == 0 ? 0.0f : 1.0f;
    return from.position + (to.position - from.position) * along + (isBend ? bends[i - 1].aside : Vector());
  };
  Pose pose{Along(bends.size() + 1, place, move(share), path), Mix(from.rotation, to.rotation, turn(share)),
            std::lerp(from.scale, to.scale, scale(share)) * swell(share)};
  pose.position.z += lift(share);
  return pose;
}

}  // namespace scene
