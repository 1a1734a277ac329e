#pragma once

#include "curve.h"

namespace scene {

/// Easing functions. In starts slowly, Out ends slowly, and Back overshoots.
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

inline constexpr float DefaultOvershoot = 1.70158f;  // Back goes 10% beyond the end

/// Maps linear progress to eased progress. `overshoot` determines how far Back goes beyond the end.
float ApplyEase(Ease ease, float progress, float overshoot = DefaultOvershoot);

/// An easing function: an Ease, optionally with its own overshoot, or a custom curve from (0, 0) to (1, 1). In a
/// template:
///
///   ease="outBack 0.5"  ease="0 0  0.4 1.3  1 1"
class Easing {
 public:
  Easing(Ease ease = Ease::OutCubic, float overshoot = DefaultOvershoot) : _ease(ease), _overshoot(overshoot) {}
  Easing(Curve curve) : _curve(std::make_shared<Curve>(std::move(curve))) {}

  float operator()(float progress) const {
    return _curve ? (*_curve)(progress) : ApplyEase(_ease, progress, _overshoot);
  }

 private:
  Ease _ease = Ease::Linear;
  float _overshoot = 0;
  std::shared_ptr<const Curve> _curve;
};

void Parse(Words& words, Easing& value);

}  // namespace scene
