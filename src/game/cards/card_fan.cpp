#include "cards_fan.h"

namespace client {

namespace {

constexpr float DegreesPerRadian = 180 / std::numbers::pi_v<float>;

float Sine(float degrees) { return std::sin(degrees / DegreesPerRadian); }
float Cosine(float degrees) { return std::cos(degrees / DegreesPerRadian); }
float ArcSine(float value) { return std::asin(std::clamp(value, -1.0f, 1.0f)) * DegreesPerRadian; }

/// Returns the distance between the upper corners of the fan.
float WidthOf(const FanShape& shape, float spread) {
  float outerRadius = shape.radius + shape.cardSize.y / 2;
  return 2 * (outerRadius * Sine(spread / 2) + shape.cardSize.x / 2 * Cosine(spread / 2));
}

/// Returns the width of the part that must stay on the screen: from the left corner to `lastVisiblePoint`.
float ClippedWidthOf(const FanShape& shape, float spread) {
  return (shape.radius + shape.lastVisiblePoint.y) * Sine(spread / 2) + shape.lastVisiblePoint.x * Cosine(spread / 2) +
         WidthOf(shape, spread) / 2;
}

/// Returns the spread that makes the fan `fraction` as wide without shrinking its cards.
float NarrowSpread(const FanShape& shape, float spread, float fraction) {
  float outerRadius = shape.radius + shape.cardSize.y / 2;
  float cardAngle = 2 * ArcSine(shape.cardSize.x / std::hypot(shape.cardSize.x, 2 * outerRadius));
  return 2 * ArcSine(fraction * Sine((spread + cardAngle) / 2)) - cardAngle;
}

}  // namespace

CardsFan::CardsFan(const FanShape& shape, int count, float maxWidth)
    : _shape(shape),
      _count(count),
      _spread(std::min(shape.maxSpreadAngle, shape.angleStep * static_cast<float>(count))) {
  float width = WidthOf(shape, _spread);
  if (width <= maxWidth) {
    return;
  }
  float clippedWidth = std::max(maxWidth, ClippedWidthOf(shape, _spread));
  _xOffset = (width - clippedWidth) / 2;
  if (clippedWidth <= maxWidth) {
    return;
  }
  float narrowedSpread = NarrowSpread(shape, _spread, (maxWidth + width - clippedWidth) / width);
  auto cardCount = static_cast<float>(count);
  if (narrowedSpread / cardCount >= shape.minAngleStep) {
    _spread = narrowedSpread;
    return;
  }
  _spread = std::min(shape.maxSpreadAngle, shape.minAngleStep * cardCount);
  width = WidthOf(shape, _spread);
  clippedWidth = ClippedWidthOf(shape, _spread);
  float fittingScale = maxWidth / clippedWidth;
  _scale = std::clamp(fittingScale, shape.minScale, 1.0f);
  _xOffset = (width - clippedWidth) / 2 * _scale;
  if (fittingScale < _scale) {
    _spread = NarrowSpread(shape, _spread, fittingScale / _scale);
  }
}

Pose CardsFan::GetCardPose(int index, float radialOffset) const {
  float angle = _count < 2 ? 0 : _spread * (static_cast<float>(index) / static_cast<float>(_count - 1) - 0.5f);
  float radius = _shape.radius + radialOffset;
  float pivot = _shape.scalingPivot * _shape.cardSize.y;
  float x = _scale * radius * Sine(angle) + _xOffset;
  float y = _scale * (_shape.radius + pivot - radius * Cosine(angle)) - pivot;
  return {{x, y, static_cast<float>(index)}, Rotation::Around({0, 0, 1}, angle), _scale};
}

}  // namespace client
