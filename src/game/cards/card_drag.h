#pragma once

#include "client.h"
#include "engine/scene/pose.h"
#include "game/table/as_in_templates.h"

namespace client {

/// How a card follows the finger, and how far that has to take it before it is played. Lengths are those of the screen.
struct CardDrag {
  float MaxCardDistance = 580;              // from the hand, where it lies flat over the table
  float CardTransformStartDistance = 230;   // where it begins to turn towards it
  float DragThreshold = 116;                // from here on it has left the hand
  float SwitchSelectionDragThreshold = 30;  // sideways, from one card to the next
  Vector CardOffsetFromFinger{0, -70, 56};
  float MinimalScaleFactor = 0.8f;
  float DoubleTapDuration = 0.5f;
  float MinCardPositionYAboveFan = 280;  // from where it no longer flies out of the hand

  JSON(MaxCardDistance, CardTransformStartDistance, DragThreshold, SwitchSelectionDragThreshold,
       As<AsInTemplates>(CardOffsetFromFinger), MinimalScaleFactor, DoubleTapDuration, MinCardPositionYAboveFan)
};

}  // namespace client
