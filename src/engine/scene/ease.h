#pragma once

#include "curve.h"

namespace scene {

/// How a movement goes on while its time passes. In begins slowly, Out ends slowly; Back goes beyond the end.
enum class Ease {
  Linear,
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  InCirc,
  OutCirc,
  InOutCirc,
  InBack,
  OutBack,
  InOutBack
};

/// How far a movement is when `share` of its time is over. `overshoot` says how far Back goes beyond the end.
float Eased(Ease ease, float share, float overshoot = 1.70158f);

/// An ease, if need be with an overshoot of its own, or a curve from 0 0 to 1 1.
///
///   ease="outBack 0.5"  ease="0 0  0.4 1.3  1 1"
class Pace {
 public:
  Pace(Ease ease = Ease::OutCubic, float overshoot = 1.70158f) : _ease(ease), _overshoot(overshoot) {}
  Pace(Curve curve) : _curve(std::make_shared<Curve>(std::move(curve))) {}

  float operator()(float share) const { return _curve ? (*_curve)(share) : Eased(_ease, share, _overshoot); }

 private:
  Ease _ease = Ease::Linear;
  float _overshoot = 0;
  std::shared_ptr<const Curve> _curve;
};

void Parse(Words& words, Pace& value);

}  // namespace scene
