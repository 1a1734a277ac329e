#pragma once

#include "engine/scene/animator.h"
#include "engine/scene/graphics.h"
#include "engine/scene/space.h"
#include "tile.h"

namespace client {

/// A place on the table where the tile in hand can be laid, with the points that this would bring.
class TileMoveHint : public Body {
 public:
  /// The tile that it would be joined to. None for the first of a round.
  Ref<Tile> ParentTile;

  /// Without any points there is nothing to see of them.
  void SetScore(int score);
  void SetPosition(const Pose& pose);
  void SetHighlighted(bool isHighlighted);

 private:
  Child<Animator> _animator{"animator"};
  Child<Node> _score{"score"};
  Child<Text> _scoreText{"scoreText"};
};

}  // namespace client
