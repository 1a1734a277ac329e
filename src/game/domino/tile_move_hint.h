#pragma once

#include "engine/scene/animator.h"
#include "engine/scene/graphics.h"
#include "engine/scene/space.h"
#include "tile.h"

namespace client {

/// A place on the table where the selected tile can be played, and the points that it would score there.
class TileMoveHint : public Body {
 public:
  /// The tile on the table that the new tile would be joined to. Null for the first tile of a round.
  WeakRef<Tile> ParentTile;

  /// Hides the score if it is 0.
  void SetScore(int score);

  /// Like SetPose, but keeps the score upright, and readable even if a long line makes the tiles small.
  void SetPosition(const Pose& pose);

  void SetHighlighted(bool isHighlighted);

 private:
  Child<Animator> _animator{"animator"};
  Child<Node> _score{"score"};
  Child<Text> _scoreText{"scoreText"};
};

}  // namespace client
