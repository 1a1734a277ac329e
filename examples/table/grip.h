#pragma once

#include "table.h"

namespace table {

/// A finger that holds a piece above the table.
class Grip {
 public:
  /// The piece goes over to `air`, on whose plane it follows the finger from now on.
  void Take(Piece& piece, Body& air, const Pointer& pointer);
  void Follow(const Pointer& pointer);
  void Open();

  /// What this finger holds. None if it holds nothing.
  Piece* Held(const Pointer& pointer) const { return pointer.finger == _finger ? _piece.Get() : nullptr; }
  bool Holds(const Piece& piece) const { return _piece.Get() == &piece; }
  bool IsFree() const { return !_piece; }

 private:
  Ref<Piece> _piece;
  int _finger = 0;
  Point _offset;  // from the finger to the middle of the piece
};

}  // namespace table
