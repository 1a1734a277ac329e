#pragma once

#include "card_drag.h"
#include "cards_zone_type.h"
#include "engine/scene/flight.h"

// Timing and curves of the card animations. assets/cards/CardsMovementPresets.json overrides these defaults. Times are
// in seconds, lengths in units of the table's 3D space.

namespace client {

/// The movement of a card from one type of zone to another.
struct MovementPreset {
  CardsZoneType SourceZone = CardsZoneType::None;
  CardsZoneType TargetZone = CardsZoneType::None;
  std::string Tag;  // for movements that can't be identified by the two zones
  Easing MoveEasing = Ease::InOutSine;
  Easing RotationEasing = Ease::InOutCubic;
  Easing ScaleEasing = Ease::InOutQuad;
  Curve Lift;  // height above the table over time
  float MoveDuration = 0.25f;

  JSON(As<ByName>(SourceZone), As<ByName>(TargetZone), Tag, As<TemplateSyntax>(MoveEasing),
       As<TemplateSyntax>(RotationEasing), As<TemplateSyntax>(ScaleEasing), As<TemplateSyntax>(Lift), MoveDuration)

  Flight ToFlight(float delay) const;
};

struct CardsMovementPresets : CardDrag {
  float PendingMoveMaxDuration = 2;  // a card returns to the hand if the server doesn't confirm it within this time

  // Dealing.
  float DelayBeforeDealing = 0.5f;
  float DelayBeforeNextCardToPlayer = 0.1f;
  float MaxTotalDelayOfDealing = 1;
  float DelayBeforePlayerHandSorting = 0.5f;  // after the last card has left the deck

  // Playing, taking and discarding cards.
  float DelayBeforeNextCardToPlayerTaker = 0.1f;
  float DelayBeforeNextCardToSelfPlayerTaker = 0.1f;
  float DelayBeforeNextCardToRelease = 0.01f;
  float DelayAfterCardMove = 0.5f;
  float DelayAfterPlayerTake = 0.5f;
  float DelayBeforeCardsRelease = 1.5f;
  float DelayAfterCardsRelease = 0.5f;

  float TransferSlotLockTime = 1;  // see TableCardsZoneSlot::SetIsTransferSlot

  // Minimum times before the next step starts.
  float MinTimeBetweenMoveAndBeating = 0.75f;
  float MinTimeBetweenMoveAndTakingCards = 0.75f;
  float MinTimeBetweenMoveAndEndGame = 1;
  float MinTimeBetweenReleaseAndEndGame = 0.75f;

  MovementPreset CardReturnToZonePreset;  // for a card that was dragged, but not played
  MovementPreset ReturnToZoneMovePreset;
  std::vector<MovementPreset> Presets;

  JSON(Base<CardDrag>(this), PendingMoveMaxDuration, DelayBeforeDealing, DelayBeforeNextCardToPlayer,
       MaxTotalDelayOfDealing, DelayBeforePlayerHandSorting, DelayBeforeNextCardToPlayerTaker,
       DelayBeforeNextCardToSelfPlayerTaker, DelayBeforeNextCardToRelease, DelayAfterCardMove, DelayAfterPlayerTake,
       DelayBeforeCardsRelease, DelayAfterCardsRelease, TransferSlotLockTime, MinTimeBetweenMoveAndBeating,
       MinTimeBetweenMoveAndTakingCards, MinTimeBetweenMoveAndEndGame, MinTimeBetweenReleaseAndEndGame,
       CardReturnToZonePreset, ReturnToZoneMovePreset, Presets)

  // These methods return the first preset that matches, or a default preset.
  const MovementPreset& GetPreset(CardsZoneType sourceZone, CardsZoneType targetZone) const;
  const MovementPreset& GetPresetByTag(std::string_view tag) const;
};

}  // namespace client
