#pragma once

#include "engine/scene/flight.h"
#include "game/table/template_syntax.h"

// Timing and curves of the tile animations. assets/presets/domino/TilesMovementPresets.json overrides these defaults.
// Times are in seconds, lengths in the units of the table.

namespace client {

/// The movement of a tile from one place to another.
struct TileAnimation {
  float Duration = 0.3f;
  Easing PositionTimingCurve = Ease::InOutSine;
  Easing RotationTimingCurve = Ease::InOutSine;
  Easing ScaleTimingCurve = Ease::InOutSine;
  Curve WorldYOffsetCurve;  // height above the table
  Curve AdditionalScaleCurve{std::vector<draw::Point>{{0, 1}}};

  JSON(Duration, As<TemplateSyntax>(PositionTimingCurve), As<TemplateSyntax>(RotationTimingCurve),
       As<TemplateSyntax>(ScaleTimingCurve), As<TemplateSyntax>(WorldYOffsetCurve),
       As<TemplateSyntax>(AdditionalScaleCurve))

  Flight ToFlight(float delay = 0) const;
};

/// The movement of a tile that joins the line. It pulls back from the joint before it snaps into place.
struct TileMoveAnimation : TileAnimation {
  float DurationWithScore = 0.75f;  // if the move scores
  Curve BodyOffsetEaseCurve;        // distance from the joint, as a fraction of the maximum

  JSON(Base<TileAnimation>(this), DurationWithScore, As<TemplateSyntax>(BodyOffsetEaseCurve))
};

/// The animation for dealing a hand: the tiles slide in from the side as a small row, then drop into place one after
/// another.
struct DealingPresets {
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

  JSON(Delay, Duration, As<TemplateSyntax>(PosXCurve), As<TemplateSyntax>(PosYCurve), As<TemplateSyntax>(ScaleCurve),
       PosXDelayPerTile, PosYDelayPerTile, ScaleDelayPerTile, StartYOffsetInTileSizes, StartScale, SoundDelay)

  /// Returns the time until the last of `count` tiles is in place.
  float TotalSeconds(int count) const;

  /// Returns the flight of one of `count` tiles. `slideTargetX` is where the tile stops sliding, before it grows.
  Flight ToFlight(int index, int count, float slideTargetX) const;

 private:
  Pose GetPose(const Pose& from, const Pose& to, float seconds, int index, float slideTargetX) const;
};

/// How tiles leave the table: immediately, or one by one, with or without an initial delay.
enum class ClearAnimation { None, WithoutDelay, WithDelay };

/// The animation of tiles that fly away from the table.
struct ClearingPresets {
  float StartDelay = 1;
  float DelayPerTile = 0.08f;
  Vector TargetPoint{900, 0, 0};
  TileAnimation Animation{.Duration = 1};
  float MinVolume = 0.3f;  // of the last tile

  JSON(StartDelay, DelayPerTile, As<TemplateSyntax>(TargetPoint), Animation, MinVolume)

  /// Returns how long tile `index` waits before it flies away.
  float DelayOf(int index, ClearAnimation animation) const;

  /// Returns the time until the last of `count` tiles is gone.
  float TotalSeconds(int count, ClearAnimation animation) const {
    return DelayOf(count - 1, animation) + Animation.Duration;
  }
};

/// The animation that reveals the hands at the end of a round.
struct RevealPresets {
  float Duration = 0.3f;
  float DelayPerTile = 0.08f;
  Easing Curve = Ease::InOutSine;

  JSON(Duration, DelayPerTile, As<TemplateSyntax>(Curve))

  /// Returns the duration for `count` tiles, excluding the delay before the first one.
  float TotalSeconds(int count) const { return Duration + DelayPerTile * static_cast<float>(count - 1); }
};

struct TilesMovementPresets {
  float PendingMoveMaxDuration = 2.5f;  // longer than the score animation, which delays the confirmation
  float DominoMinTimeBetweenMoveAndRoundEnd = 2;
  float DelayAfterTileMove = 0.75f;
  float FirstMoveAdditionalDelay = 0.2f;
  float DelayBetweenPlayersReveal = 0.2f;
  float ScoreAnimationLength = 2.25f;

  // Movements from a hand to the table. "First" means the first tile of a round, "Final" the last tile in a player's
  // hand.
  TileMoveAnimation SelfMoveFirstTileAnimation;
  TileMoveAnimation SelfMoveConnectingTileAnimation;
  TileMoveAnimation SelfFinalMoveConnectingTileAnimation;
  TileMoveAnimation OpponentMoveFirstTileAnimation;
  TileMoveAnimation OpponentMoveConnectingTileAnimation;
  TileMoveAnimation OpponentFinalMoveConnectingTileAnimation;

  TileAnimation BoneyardAnimation;  // from the boneyard to the local player's hand
  DealingPresets Dealing;
  ClearingPresets Clearing;
  RevealPresets Reveal;

  JSON(PendingMoveMaxDuration, DominoMinTimeBetweenMoveAndRoundEnd, DelayAfterTileMove, FirstMoveAdditionalDelay,
       DelayBetweenPlayersReveal, ScoreAnimationLength, SelfMoveFirstTileAnimation, SelfMoveConnectingTileAnimation,
       SelfFinalMoveConnectingTileAnimation, OpponentMoveFirstTileAnimation, OpponentMoveConnectingTileAnimation,
       OpponentFinalMoveConnectingTileAnimation, BoneyardAnimation, Dealing, Clearing, Reveal)
};

/// Background colours of the pip sums that are shown at the end of a round.
struct RevealedTileSumColorPresets {
  Colour ScoredPointsColorOnWin;
  Colour ScoredPointsColorOnLose;
  Colour NonScoredPointsColor;

  JSON(As<TemplateSyntax>(ScoredPointsColorOnWin), As<TemplateSyntax>(ScoredPointsColorOnLose),
       As<TemplateSyntax>(NonScoredPointsColor))
};

}  // namespace client
