#include "ease.h"

namespace scene {

namespace {

enum class Shape { Sine, Quad, Cubic, Circ, Back };
enum class Variant { In, Out, InOut };
constexpr int VariantCount = 3;

/// Returns the eased progress of the In variant. The other variants are derived from it.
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
  // After Linear, Ease lists the variants of each shape in the order of these enums: InSine, OutSine, InOutSine, …
  int combination = static_cast<int>(ease) - static_cast<int>(Ease::InSine);
  auto shape = static_cast<Shape>(combination / VariantCount);
  auto variant = static_cast<Variant>(combination % VariantCount);
  switch (variant) {
    case Variant::In:
      return EaseIn(shape, progress, overshoot);
    case Variant::Out:
      return 1 - EaseIn(shape, 1 - progress, overshoot);
    case Variant::InOut:
      constexpr float InOutOvershootFactor = 1.525f;  // each half overshoots as far as a whole movement
      overshoot *= InOutOvershootFactor;
      if (progress < 0.5f) {
        return EaseIn(shape, 2 * progress, overshoot) / 2;
      }
      return 1 - EaseIn(shape, 2 - 2 * progress, overshoot) / 2;
  }
  return progress;
}

void Parse(Words& words, Easing& value) {
  Words lookahead = words;
  bool isCurve = !std::isalpha(lookahead.Next()[0]);
  if (isCurve) {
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
