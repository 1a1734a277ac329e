#pragma once

#include "card_drag.h"
#include "cards_zone_type.h"
#include "engine/scene/flight.h"

// How cards move, and when. What stands in assets/cards/CardsMovementPresets.json takes the place of the values here.
// Times are seconds, lengths are those of the table.

namespace client {

/// How a card goes from one kind of place to another.
struct MovementPreset {
  CardsZoneType SourceZone = CardsZoneType::None;
  CardsZoneType TargetZone = CardsZoneType::None;
  std::string Tag;  // for a move that is not told by its zones
  Pace MoveEasing = Ease::InOutSine;
  Pace RotationEasing = Ease::InOutCubic;
  Pace ScaleEasing = Ease::InOutQuad;
  Curve Lift;  // from the table, over the time
  float MoveDuration = 0.25f;

  JSON(As<ByName>(SourceZone), As<ByName>(TargetZone), Tag, As<AsInTemplates>(MoveEasing),
       As<AsInTemplates>(RotationEasing), As<AsInTemplates>(ScaleEasing), As<AsInTemplates>(Lift), MoveDuration)

  Flight ToFlight(float delay) const;
};

struct CardsMovementPresets : CardDrag {
  float PendingMoveMaxDuration = 2;  // of a card that waits for the server

  // Dealing.
  float DelayBeforeDealing = 0.5f;
  float DelayBeforeNextCardToPlayer = 0.1f;
  float MaxTotalDelayOfDealing = 1;
  float DelayBeforePlayerHandSorting = 0.5f;

  // The end of a bout.
  float DelayBeforeNextCardToPlayerTaker = 0.1f;
  float DelayBeforeNextCardToSelfPlayerTaker = 0.1f;
  float DelayBeforeNextCardToRelease = 0.01f;
  float DelayAfterCardMove = 0.5f;
  float DelayAfterPlayerTake = 0.5f;
  float DelayBeforeCardsRelease = 1.5f;
  float DelayAfterCardsRelease = 0.5f;
  float TransferSlotLockTime = 1;

  // What comes next may start so long after the last move.
  float MinTimeBetweenMoveAndBeating = 0.75f;
  float MinTimeBetweenMoveAndTakingCards = 0.75f;
  float MinTimeBetweenMoveAndEndGame = 1;
  float MinTimeBetweenReleaseAndEndGame = 0.75f;

  MovementPreset CardReturnToZonePreset;  // of a card that the finger has let go
  MovementPreset ReturnToZoneMovePreset;
  std::vector<MovementPreset> Presets;

  JSON(Base<CardDrag>(this), PendingMoveMaxDuration, DelayBeforeDealing, DelayBeforeNextCardToPlayer,
       MaxTotalDelayOfDealing, DelayBeforePlayerHandSorting, DelayBeforeNextCardToPlayerTaker,
       DelayBeforeNextCardToSelfPlayerTaker, DelayBeforeNextCardToRelease, DelayAfterCardMove, DelayAfterPlayerTake,
       DelayBeforeCardsRelease, DelayAfterCardsRelease, TransferSlotLockTime, MinTimeBetweenMoveAndBeating,
       MinTimeBetweenMoveAndTakingCards, MinTimeBetweenMoveAndEndGame, MinTimeBetweenReleaseAndEndGame,
       CardReturnToZonePreset, ReturnToZoneMovePreset, Presets)

  // The first that fits, or else a straight and short way.
  const MovementPreset& GetPreset(CardsZoneType sourceZone, CardsZoneType targetZone) const;
  const MovementPreset& GetPresetByTag(std::string_view tag) const;
};

}  // namespace client
