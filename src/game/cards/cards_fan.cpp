/*
 * Fits a hand of cards into a given width and computes the pose of each card on the arc. The
 * constructor settles spread, shift and scale in stages, each used only if the one before was not
 * enough: clip the last card, narrow the spread, shrink the cards, then narrow again. Place only
 * reads these results.
 */
#include "cards_fan.h"

namespace client {

namespace {

constexpr float Degrees = 180 / std::numbers::pi_v<float>;

float Sine(float degrees) { return std::sin(degrees / Degrees); }
float Cosine(float degrees) { return std::cos(degrees / Degrees); }
float ArcSine(float value) { return std::asin(std::clamp(value, -1.0f, 1.0f)) * Degrees; }

/// From one upper corner of the fan to the other.
float WidthOf(const FanShape& shape, float spread) {
  float outer = shape.radius + shape.cardSize.y / 2;
  return 2 * (outer * Sine(spread / 2) + shape.cardSize.x / 2 * Cosine(spread / 2));
}

/// From the left corner to the point of the last card that has to stay visible.
float ClippedWidthOf(const FanShape& shape, float spread) {
  return (shape.radius + shape.maxClipping.y) * Sine(spread / 2) + shape.maxClipping.x * Cosine(spread / 2) +
         WidthOf(shape, spread) / 2;
}

/// With a fan that is `share` as wide. The angle that a single card takes stays the same.
float Narrowed(const FanShape& shape, float spread, float share) {
  float outer = shape.radius + shape.cardSize.y / 2;
  float ofCard = 2 * ArcSine(shape.cardSize.x / std::hypot(shape.cardSize.x, 2 * outer));
  // The fan's width is proportional to this sine, so scaling the sine scales the width.
  return 2 * ArcSine(share * Sine((spread + ofCard) / 2)) - ofCard;
}

}  // namespace

CardsFan::CardsFan(const FanShape& shape, int count, float room)
    : _shape(shape),
      _count(count),
      _spread(std::min(shape.maxSpreadAngle, shape.angleStep * static_cast<float>(count))) {
  float width = WidthOf(shape, _spread);
  if (width <= room) {
    return;
  }
  // Clips no more than necessary: with a width of 1000, a room of 900 and a clipped width of 800,
  // the shift is 50 and not 100.
  float clipped = std::max(room, ClippedWidthOf(shape, _spread));
  _shift = (width - clipped) / 2;
  if (clipped <= room) {
    return;
  }
  // The clipped part may stay outside, so it is added to the room: a width of 1000, clipped to
  // 900, in a room of 700 gives a share of 0.8.
  float narrowed = Narrowed(shape, _spread, (room + width - clipped) / width);
  auto places = static_cast<float>(count);
  if (narrowed / places >= shape.minAngleStep) {
    _spread = narrowed;
    return;
  }
  _spread = std::min(shape.maxSpreadAngle, shape.minAngleStep * places);
  width = WidthOf(shape, _spread);
  clipped = ClippedWidthOf(shape, _spread);
  float wanted = room / clipped;
  _scale = std::clamp(wanted, shape.minScale, 1.0f);
  _shift = (width - clipped) / 2 * _scale;
  // If 0.4 is wanted but `minScale` is 0.5, the fan is narrowed to 0.8 of its width to make up the
  // rest.
  if (wanted < _scale) {
    _spread = Narrowed(shape, _spread, wanted / _scale);
  }
}

Pose CardsFan::Place(int index, float outwards) const {
  // A single card stands upright, which also avoids a division by zero. Five cards with a spread
  // of 32.5 go from -16.25 to 16.25 degrees.
  float angle = _count < 2 ? 0 : _spread * (static_cast<float>(index) / static_cast<float>(_count - 1) - 0.5f);
  float radius = _shape.radius + outwards;
  float pivot = _shape.scalingPivot * _shape.cardSize.y;
  float x = _scale * radius * Sine(angle) + _shift;
  // Keeps the pivot in place, with y pointing down. With a pivot of 71 and a scale of 0.5, the
  // middle card's centre moves to -35.5, and the point now 35.5 above it stays at -71.
  float y = _scale * (_shape.radius + pivot - radius * Cosine(angle)) - pivot;
  return {{x, y, static_cast<float>(index)}, Rotation::Around({0, 0, 1}, angle), _scale};
}

}  // namespace client
