/*
 * Turns the timing presets into flights and waiting times. A plain tile animation hands its curves
 * to the flight, while dealing supplies a function that computes the pose itself. That function
 * spreads one progress value over the time of the whole hand, and each tile derives its own start
 * from its index.
 */
#include "tiles_movement_presets.h"

namespace client {

Flight TileAnimation::ToFlight(float delay) const {
  return {.seconds = Duration,
          .trajectory = Trajectory{.positionEasing = PositionTimingCurve,
                                   .rotationEasing = RotationTimingCurve,
                                   .scaleEasing = ScaleTimingCurve,
                                   .lift = WorldYOffsetCurve,
                                   .growth = AdditionalScaleCurve},
          .delay = delay};
}

// The largest of the three delays decides when the last tile is done. With the defaults, 7 tiles
// take 0.5 + 0.5 + 0.06 * 6 = 1.36 seconds.
float DealingPresets::TotalSeconds(int count) const {
  float delayPerTile = std::max({PosXDelayPerTile, PosYDelayPerTile, ScaleDelayPerTile});
  return Duration + Delay + delayPerTile * static_cast<float>(count - 1);
}

Flight DealingPresets::ToFlight(int index, int count, float slideTargetX) const {
  float totalSeconds = TotalSeconds(count);
  // Captures a copy of the presets, so the flight does not depend on the lifetime of this object.
  auto trajectory = [=, dealing = *this](const Pose& from, const Pose& to, float progress) {
    return dealing.GetPose(from, to, progress * totalSeconds, index, slideTargetX);
  };
  return {.seconds = totalSeconds, .trajectory = trajectory};
}

/// The small tile first slides to `slideTargetX`. As it grows, it moves from there to its own place in the hand.
Pose DealingPresets::GetPose(const Pose& from, const Pose& to, float seconds, int index, float slideTargetX) const {
  auto evaluate = [&](const Curve& curve, float delayPerTile) {
    // Negative until the tile's turn and larger than Duration afterwards, so the curves are also
    // read outside 0 to 1.
    float secondsSinceStart = seconds - Delay - delayPerTile * static_cast<float>(index);
    return curve(secondsSinceStart / Duration);
  };
  float slideProgress = evaluate(PosXCurve, PosXDelayPerTile);
  float dropProgress = evaluate(PosYCurve, PosYDelayPerTile);
  float growthProgress = evaluate(ScaleCurve, ScaleDelayPerTile);
  float xWhileSliding = std::lerp(from.position.x, slideTargetX, slideProgress);
  Pose pose = to;
  // At full growth this is exactly the tile's own place, wherever the slide has got to.
  pose.position.x = std::lerp(xWhileSliding, to.position.x, growthProgress);
  pose.position.y = std::lerp(from.position.y, to.position.y, dropProgress);
  pose.scale = std::lerp(from.scale, to.scale, growthProgress);
  return pose;
}

float ClearingPresets::DelayOf(int index, ClearAnimation animation) const {
  float delayOfFirst = animation == ClearAnimation::WithDelay ? StartDelay : 0;
  return delayOfFirst + DelayPerTile * static_cast<float>(index);
}

}  // namespace client
