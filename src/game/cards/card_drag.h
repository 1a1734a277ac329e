#pragma once

#include "client.h"
#include "engine/scene/pose.h"
#include "game/table/as_in_templates.h"

namespace client {

/// Settings for dragging cards. Lengths are in stage units.
struct CardDrag {
  float MaxCardDistance = 580;              // drag height at which the card is completely flat
  float CardTransformStartDistance = 230;   // drag height at which it starts to flatten
  float DragThreshold = 116;                // drag height above which it counts as pulled out of the hand
  float SwitchSelectionDragThreshold = 30;  // drag distance after which another card can be selected
  Vector CardOffsetFromFinger{0, -70, 56};
  float MinimalScaleFactor = 0.8f;
  float DoubleTapDuration = 0.5f;
  float MinCardPositionYAboveFan = 280;  // a card played from below this height uses the "FromFan" preset

  JSON(MaxCardDistance, CardTransformStartDistance, DragThreshold, SwitchSelectionDragThreshold,
       As<TemplateSyntax>(CardOffsetFromFinger), MinimalScaleFactor, DoubleTapDuration, MinCardPositionYAboveFan)
};

}  // namespace client
