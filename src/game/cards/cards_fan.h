#pragma once

#include "client.h"
#include "engine/scene/pose.h"

namespace client {

/// How cards are held in a hand. Lengths are those of the table, angles are degrees.
struct FanShape {
  float radius = 1100;
  float angleStep = 6.5f;     // from one card to the next
  float maxSpreadAngle = 88;  // from the first to the last
  draw::Point cardSize{200, 284};
  draw::Point maxClipping{100, 142};  // of the last card, from its middle to the right and up, has to stay visible
  float minAngleStep = 2.4f;          // before the cards become smaller
  float minScale = 0.5f;
  float scalingPivot = 0.25f;  // shrinks towards this part of a card's height above the middle
};

/// A hand of so many cards that fits into the width of the screen.
class CardsFan {
 public:
  CardsFan(const FanShape& shape, int count, float room = std::numeric_limits<float>::infinity());

  /// Where a card lies, from the middle of the middle one. `outwards` is by how much it stands out.
  Pose Place(int index, float outwards = 0) const;

  float Spread() const { return _spread; }
  float Scale() const { return _scale; }

 private:
  const FanShape _shape;
  int _count;
  float _spread;
  float _scale = 1;
  float _shift = 0;  // of all cards to the right
};

}  // namespace client
