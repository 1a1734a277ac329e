#pragma once

#include "engine/scene/flight.h"
#include "game/table/as_in_templates.h"

// How tiles move, and when. What stands in assets/presets/domino/TilesMovementPresets.json takes the place of the
// values here. Times are seconds, lengths are those of the table.

namespace client {

/// How a tile flies from one place to another.
struct TileAnimation {
  float Duration = 0.3f;
  Pace PositionTimingCurve = Ease::InOutSine;
  Pace RotationTimingCurve = Ease::InOutSine;
  Pace ScaleTimingCurve = Ease::InOutSine;
  Curve WorldYOffsetCurve;  // how high above the table
  Curve AdditionalScaleCurve{std::vector<draw::Point>{{0, 1}}};

  JSON(Duration, As<AsInTemplates>(PositionTimingCurve), As<AsInTemplates>(RotationTimingCurve),
       As<AsInTemplates>(ScaleTimingCurve), As<AsInTemplates>(WorldYOffsetCurve),
       As<AsInTemplates>(AdditionalScaleCurve))

  Flight ToFlight(float delay = 0) const;
};

/// How a tile joins the line. It dips back from the joint before it snaps in.
struct TileMoveAnimation : TileAnimation {
  float DurationWithScore = 0.75f;  // if the move brings points
  Curve BodyOffsetEaseCurve;        // how far it is away from the joint, as a share of the longest way

  JSON(Base<TileAnimation>(this), DurationWithScore, As<AsInTemplates>(BodyOffsetEaseCurve))
};

/// How a hand comes at the beginning of a round: in from the side, small and in a row, from where the tiles drop one
/// after the other.
struct TilesDealing {
  float Delay = 0.5f;
  float Duration = 0.5f;  // of one tile
  Curve PosXCurve;
  Curve PosYCurve;
  Curve ScaleCurve;
  float PosXDelayPerTile = 0.02f;
  float PosYDelayPerTile = 0.06f;
  float ScaleDelayPerTile = 0.06f;
  float StartYOffsetInTileSizes = -0.6f;
  float StartScale = 0.6f;
  float SoundDelay = 0.2f;

  JSON(Delay, Duration, As<AsInTemplates>(PosXCurve), As<AsInTemplates>(PosYCurve), As<AsInTemplates>(ScaleCurve),
       PosXDelayPerTile, PosYDelayPerTile, ScaleDelayPerTile, StartYOffsetInTileSizes, StartScale, SoundDelay)

  /// Until the last of so many tiles lies in its place.
  float TimeFor(int count) const;

  /// `middle` is where the tile with this number is in the small row.
  Flight ToFlight(int index, int count, float middle) const;
};

/// How tiles leave the table.
struct TilesClearing {
  float StartDelay = 1;
  float DelayPerTile = 0.08f;
  Vector TargetPoint{900, 0, 0};
  TileAnimation Animation{.Duration = 1};
  float MinVolume = 0.3f;  // of the last tile

  JSON(StartDelay, DelayPerTile, As<AsInTemplates>(TargetPoint), Animation, MinVolume)

  float TimeFor(int count, bool skipDelay) const;
};

/// How hands are shown at the end of a round.
struct TilesReveal {
  float Duration = 0.3f;
  float DelayPerTile = 0.08f;
  Pace Curve = Ease::InOutSine;

  JSON(Duration, DelayPerTile, As<AsInTemplates>(Curve))

  /// Without the delay before the first one.
  float TimeFor(int count) const { return Duration + DelayPerTile * static_cast<float>(count - 1); }
};

struct TilesMovementPresets {
  float PendingMoveMaxDuration = 2.5f;  // outlasts the points of a move, behind which the answer waits
  float DominoMinTimeBetweenMoveAndRoundEnd = 2;
  float DelayAfterTileMove = 0.75f;
  float FirstMoveAdditionalDelay = 0.2f;
  float DelayBetweenPlayersReveal = 0.2f;
  float ScoreAnimationLength = 2.25f;

  // Onto the table: from this player's hand and the others'; the first of a round, the others, and the last of a hand.
  TileMoveAnimation SelfMoveFirstTileAnimation;
  TileMoveAnimation SelfMoveConnectingTileAnimation;
  TileMoveAnimation SelfFinalMoveConnectingTileAnimation;
  TileMoveAnimation OpponentMoveFirstTileAnimation;
  TileMoveAnimation OpponentMoveConnectingTileAnimation;
  TileMoveAnimation OpponentFinalMoveConnectingTileAnimation;

  TileAnimation BoneyardAnimation;  // into this player's hand
  TilesDealing Dealing;
  TilesClearing Clearing;
  TilesReveal Reveal;

  JSON(PendingMoveMaxDuration, DominoMinTimeBetweenMoveAndRoundEnd, DelayAfterTileMove, FirstMoveAdditionalDelay,
       DelayBetweenPlayersReveal, ScoreAnimationLength, SelfMoveFirstTileAnimation, SelfMoveConnectingTileAnimation,
       SelfFinalMoveConnectingTileAnimation, OpponentMoveFirstTileAnimation, OpponentMoveConnectingTileAnimation,
       OpponentFinalMoveConnectingTileAnimation, BoneyardAnimation, Dealing, Clearing, Reveal)
};

/// What stands behind the pips that were left in a hand.
struct RevealedTileSumColorPresets {
  Colour ScoredPointsColorOnWin;
  Colour ScoredPointsColorOnLose;
  Colour NonScoredPointsColor;

  JSON(As<AsInTemplates>(ScoredPointsColorOnWin), As<AsInTemplates>(ScoredPointsColorOnLose),
       As<AsInTemplates>(NonScoredPointsColor))
};

}  // namespace client
