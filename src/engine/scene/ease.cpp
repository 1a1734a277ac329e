#include "ease.h"

namespace scene {

namespace {

enum class Shape { Sine, Quad, Cubic, Circ, Back };
enum class End { In, Out, InOut };

/// How far it is when it begins slowly. All else follows from that.
float In(Shape shape, float t, float overshoot) {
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

float Eased(Ease ease, float share, float overshoot) {
  if (ease == Ease::Linear) {
    return share;
  }
  int number = static_cast<int>(ease) - 1;
  auto shape = static_cast<Shape>(number / 3);
  switch (static_cast<End>(number % 3)) {
    case End::In:
      return In(shape, share, overshoot);
    case End::Out:
      return 1 - In(shape, 1 - share, overshoot);
    case End::InOut:
      overshoot *= 1.525f;  // so that the half that is as long goes as far beyond
      return share < 0.5f ? In(shape, 2 * share, overshoot) / 2 : 1 - In(shape, 2 - 2 * share, overshoot) / 2;
  }
  return share;
}

void Parse(Words& words, Pace& value) {
  Words ahead = words;
  if (!std::isalpha(ahead.Next()[0])) {
    Curve curve;
    Parse(words, curve);
    value = std::move(curve);
    return;
  }
  Ease ease{};
  Parse(words, ease);
  value = ease;
  if (!words.IsEnd()) {
    float overshoot = 0;
    Parse(words, overshoot);
    value = {ease, overshoot};
  }
}

}  // namespace scene
