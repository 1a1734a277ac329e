#pragma once

#include "table.h"

namespace table {

/// The pips of one half.
class Pips : public Component {
 public:
  void SetCount(int count);
  void Draw(draw::Canvas& canvas) override;

 private:
  Setting<Colour> _colour{"colour"};
  int _count = 0;
};

/// A domino tile.
class Tile : public Piece {
 public:
  void Show(int upper, int lower);
  void Highlight(bool isHeld) { _animator->Set("Held", isHeld); }

 private:
  Child<Animator> _animator{"animator"};
  Child<Pips> _upper{"upper"};
  Child<Pips> _lower{"lower"};
};

}  // namespace table
