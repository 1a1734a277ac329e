#include "ease.h"

namespace scene {

namespace {

enum class Shape { Sine, Quad, Cubic, Circ, Back };
enum class Variant { In, Out, InOut };

/// Returns the eased progress of the In variant, from which the others are derived.
float EaseIn(Shape shape, float t, float overshoot) {
  switch (shape) {
    case Shape::Sine:
      return 1 - std::cos(t * std::numbers::pi_v<float> / 2);
    case Shape::Quad:
      return t * t;
    case Shape::Cubic:
      return t * t * t;
    case Shape::Circ:
      return 1 - std::sqrt(std::max(1 - t * t, 0.0f));
    case Shape::Back:
      return t * t * ((overshoot + 1) * t - overshoot);
  }
  return t;
}

}  // namespace

float ApplyEase(Ease ease, float progress, float overshoot) {
  if (ease == Ease::Linear) {
    return progress;
  }
  int number = static_cast<int>(ease) - 1;
  auto shape = static_cast<Shape>(number / 3);
  switch (static_cast<Variant>(number % 3)) {
    case Variant::In:
      return EaseIn(shape, progress, overshoot);
    case Variant::Out:
      return 1 - EaseIn(shape, 1 - progress, overshoot);
    case Variant::InOut:
      overshoot *= 1.525f;  // so that each half overshoots as far as a whole movement
      return progress < 0.5f ? EaseIn(shape, 2 * progress, overshoot) / 2
                             : 1 - EaseIn(shape, 2 - 2 * progress, overshoot) / 2;
  }
  return progress;
}

void Parse(Words& words, Easing& value) {
  Words lookahead = words;
  if (!std::isalpha(lookahead.Next()[0])) {
    Curve curve;
    Parse(words, curve);
    value = std::move(curve);
    return;
  }
  Ease ease{};
  Parse(words, ease);
  value = ease;
  if (!words.IsAtEnd()) {
    float overshoot = 0;
    Parse(words, overshoot);
    value = {ease, overshoot};
  }
}

}  // namespace scene
