#pragma once

#include "grip.h"
#include "tile.h"

namespace table {

/// A chain of tiles and the own ones, which a finger can add to it.
class DominoTable : public Space {
 public:
  const std::vector<Tile*>& Own() const { return _own; }

  /// A new tile at a place on the stage, face down.
  Tile& TakeFrom(Point place, int upper, int lower);

  void AddToRow(Tile& tile);    // the own ones
  void AddToChain(Tile& tile);  // at its next end

  void OnPress(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;
  void OnRelease(const Pointer& pointer) override;

 private:
  void Arrange();

  Child<Body> _chain{"chain"};
  Child<Body> _row{"row"};
  Child<Body> _air{"air"};
  std::vector<Tile*> _own;
  std::size_t _laid = 0;
  Grip _grip;
};

}  // namespace table
