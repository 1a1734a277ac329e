#pragma once

#include "domino_table.h"
#include "player.h"

namespace table {

/// A game of domino in which the first tiles are laid.
class DominoScreen : public Component {
 public:
  DominoTable& Table() const { return *_table; }

  void OnStart() override { Start(Deal()); }

 private:
  Task<> Deal();

  Child<DominoTable> _table{"table"};
  Child<Player> _opponent{"opponent"};
};

}  // namespace table
