#pragma once

#include "table.h"

namespace table {

/// Another player, of whom one sees the number of tiles.
class Player : public Component {
 public:
  void Take();

 private:
  Child<Text> _count{"count"};
  Child<Animator> _animator{"animator"};
  int _tiles = 0;
};

}  // namespace table
