#include "tiles_movement_presets.h"

namespace client {

Flight TileAnimation::ToFlight(float delay) const {
  return {.seconds = Duration,
          .way = Course{.move = PositionTimingCurve,
                        .turn = RotationTimingCurve,
                        .scale = ScaleTimingCurve,
                        .lift = WorldYOffsetCurve,
                        .swell = AdditionalScaleCurve},
          .delay = delay};
}

float TilesDealing::TimeFor(int count) const {
  float perTile = std::max({PosXDelayPerTile, PosYDelayPerTile, ScaleDelayPerTile});
  return Duration + Delay + perTile * static_cast<float>(count - 1);
}

Flight TilesDealing::ToFlight(int index, int count, float middle) const {
  float seconds = TimeFor(count);
  auto way = [=, dealing = *this](const Pose& from, const Pose& to, float share) {
    auto at = [&](const Curve& curve, float delayPerTile) {
      return curve((share * seconds - dealing.Delay - delayPerTile * static_cast<float>(index)) / dealing.Duration);
    };
    float scaled = at(dealing.ScaleCurve, dealing.ScaleDelayPerTile);
    float x = std::lerp(from.position.x, middle, at(dealing.PosXCurve, dealing.PosXDelayPerTile));
    Pose pose = to;
    pose.position.x = std::lerp(x, to.position.x, scaled);
    pose.position.y = std::lerp(from.position.y, to.position.y, at(dealing.PosYCurve, dealing.PosYDelayPerTile));
    pose.scale = std::lerp(from.scale, to.scale, scaled);
    return pose;
  };
  return {.seconds = seconds, .way = way};
}

float TilesClearing::TimeFor(int count, bool skipDelay) const {
  return Animation.Duration + (skipDelay ? 0 : StartDelay) + DelayPerTile * static_cast<float>(count - 1);
}

}  // namespace client
