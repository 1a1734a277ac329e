#pragma once

#include "client.h"
#include "engine/scene/pose.h"

namespace client {

/// The shape of a fan of cards. Lengths are in units of the table's 3D space, angles in degrees.
struct FanShape {
  float radius = 1100;
  float angleStep = 6.5f;     // each card adds this to the angle of the fan
  float maxSpreadAngle = 88;  // from the first card to the last
  draw::Point cardSize{200, 284};
  /// The point on the last card that must stay on the screen, relative to the centre of the card. x points right, y
  /// points up.
  draw::Point lastVisiblePoint{100, 142};
  float minAngleStep = 2.4f;  // if there is less space for each card, the cards shrink
  float minScale = 0.5f;
  /// The point that stays in place when a card shrinks: its distance above the card's centre, as a fraction of the
  /// card's height.
  float scalingPivot = 0.25f;
};

/// Arranges the cards of a hand in a fan that fits into a given width.
class CardFan {
 public:
  CardFan(const FanShape& shape, int count, float maxWidth = std::numeric_limits<float>::infinity());

  /// Returns the pose of a card, relative to the hand. `radialOffset` moves the card outwards.
  Pose GetCardPose(int index, float radialOffset = 0) const;

  float Scale() const { return _scale; }

 private:
  void ShrinkToFit(float maxWidth);

  const FanShape _shape;
  int _count;
  float _spread;
  float _scale = 1;
  float _centreX = 0;  // greater than 0 if the last card extends beyond the edge of the screen
};

}  // namespace client
