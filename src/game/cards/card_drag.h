#pragma once

#include "client.h"
#include "engine/scene/pose.h"
#include "game/table/template_syntax.h"

namespace client {

/// Settings for dragging cards. Lengths are in stage units. Drag heights are measured from where the finger picked up
/// the card.
struct CardDrag {
  float MaxCardDistance = 580;              // drag height at which the card is completely flat
  float CardTransformStartDistance = 230;   // drag height at which the card starts to flatten
  float DragThreshold = 116;                // drag height above which the card counts as pulled out of the hand
  float SwitchSelectionDragThreshold = 30;  // drag distance after which another card can be selected
  Vector CardOffsetFromFinger{0, -70, 56};
  float MinimalScaleFactor = 0.8f;
  float DoubleTapDuration = 0.5f;        // in seconds
  float MinCardPositionYAboveFan = 280;  // a card that is played from a lower height uses the "FromFan" preset

  JSON(MaxCardDistance, CardTransformStartDistance, DragThreshold, SwitchSelectionDragThreshold,
       As<TemplateSyntax>(CardOffsetFromFinger), MinimalScaleFactor, DoubleTapDuration, MinCardPositionYAboveFan)
};

}  // namespace client
