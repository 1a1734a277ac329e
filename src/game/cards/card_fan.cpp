#include "card_fan.h"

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
float MinVisibleWidthOf(const FanShape& shape, float spread) {
  return (shape.radius + shape.lastVisiblePoint.y) * Sine(spread / 2) + shape.lastVisiblePoint.x * Cosine(spread / 2) +
         WidthOf(shape, spread) / 2;
}

/// Returns the spread angle that reduces the fan to `fraction` of its width without shrinking the cards.
float NarrowSpread(const FanShape& shape, float spread, float fraction) {
  float outerRadius = shape.radius + shape.cardSize.y / 2;
  // The corners of the fan are farther apart than `spread`, by the angle that a single card takes up.
  float cardAngle = 2 * ArcSine(shape.cardSize.x / std::hypot(shape.cardSize.x, 2 * outerRadius));
  return 2 * ArcSine(fraction * Sine((spread + cardAngle) / 2)) - cardAngle;
}

}  // namespace

/// If the fan is too wide, first lets the last card extend beyond the edge of the screen, then moves the cards closer
/// together, and only then shrinks them.
CardFan::CardFan(const FanShape& shape, int count, float maxWidth)
    : _shape(shape),
      _count(count),
      _spread(std::min(shape.maxSpreadAngle, shape.angleStep * static_cast<float>(count))) {
  float width = WidthOf(shape, _spread);
  if (width <= maxWidth) {
    return;
  }
  float minVisibleWidth = MinVisibleWidthOf(shape, _spread);
  bool fitsPartlyOffscreen = minVisibleWidth <= maxWidth;
  if (fitsPartlyOffscreen) {
    _centreX = (width - maxWidth) / 2;
    return;
  }
  float offscreenWidth = width - minVisibleWidth;
  _centreX = offscreenWidth / 2;
  float narrowedSpread = NarrowSpread(shape, _spread, (maxWidth + offscreenWidth) / width);
  if (narrowedSpread / static_cast<float>(count) >= shape.minAngleStep) {
    _spread = narrowedSpread;
  } else {
    ShrinkToFit(maxWidth);
  }
}

/// Moves the cards as close together as `minAngleStep` allows, and shrinks them until the fan fits. If `minScale` is
/// not small enough, moves them even closer together.
void CardFan::ShrinkToFit(float maxWidth) {
  _spread = std::min(_shape.maxSpreadAngle, _shape.minAngleStep * static_cast<float>(_count));
  float minVisibleWidth = MinVisibleWidthOf(_shape, _spread);
  float fittingScale = maxWidth / minVisibleWidth;
  _scale = std::clamp(fittingScale, _shape.minScale, 1.0f);
  float offscreenWidth = WidthOf(_shape, _spread) - minVisibleWidth;
  _centreX = offscreenWidth / 2 * _scale;
  bool isStillTooWide = fittingScale < _scale;
  if (isStillTooWide) {
    float fittingFraction = fittingScale / _scale;
    _spread = NarrowSpread(_shape, _spread, fittingFraction);
  }
}

Pose CardFan::GetCardPose(int index, float radialOffset) const {
  float fraction = _count < 2 ? 0.5f : static_cast<float>(index) / static_cast<float>(_count - 1);
  float angle = _spread * (fraction - 0.5f);
  float radius = _shape.radius + radialOffset;
  float pivotY = -_shape.scalingPivot * _shape.cardSize.y;  // y points down
  float unscaledYFromPivot = _shape.radius - pivotY - radius * Cosine(angle);
  float x = _scale * radius * Sine(angle) + _centreX;
  float y = pivotY + _scale * unscaledYFromPivot;
  return {{x, y, static_cast<float>(index)}, Rotation::Around({0, 0, 1}, angle), _scale};
}

}  // namespace client
