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

float TilesDealing::TotalSeconds(int count) const {
  float delayPerTile = std::max({PosXDelayPerTile, PosYDelayPerTile, ScaleDelayPerTile});
  return Duration + Delay + delayPerTile * static_cast<float>(count - 1);
}

Flight TilesDealing::ToFlight(int index, int count, float rowX) const {
  float seconds = TotalSeconds(count);
  auto trajectory = [=, dealing = *this](const Pose& from, const Pose& to, float progress) {
    auto evaluate = [&](const Curve& curve, float delayPerTile) {
      return curve((progress * seconds - dealing.Delay - delayPerTile * static_cast<float>(index)) / dealing.Duration);
    };
    float scaleProgress = evaluate(dealing.ScaleCurve, dealing.ScaleDelayPerTile);
    float x = std::lerp(from.position.x, rowX, evaluate(dealing.PosXCurve, dealing.PosXDelayPerTile));
    Pose pose = to;
    pose.position.x = std::lerp(x, to.position.x, scaleProgress);
    pose.position.y = std::lerp(from.position.y, to.position.y, evaluate(dealing.PosYCurve, dealing.PosYDelayPerTile));
    pose.scale = std::lerp(from.scale, to.scale, scaleProgress);
    return pose;
  };
  return {.seconds = seconds, .trajectory = trajectory};
}

float TilesClearing::TotalSeconds(int count, bool skipDelay) const {
  return Animation.Duration + (skipDelay ? 0 : StartDelay) + DelayPerTile * static_cast<float>(count - 1);
}

}  // namespace client
