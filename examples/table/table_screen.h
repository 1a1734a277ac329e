#pragma once

#include "card_table.h"
#include "player.h"

namespace table {

/// A game against three others, who play whatever they like.
class TableScreen : public Component {
 public:
  CardTable& Table() const { return *_table; }

  void OnStart() override;

 private:
  Task<> PlayRound();
  Task<> Deal();

  Child<CardTable> _table{"table"};
  Child<Button> _done{"done"};
  Children<Player> _players{"players"};
  std::size_t _round = 0;
};

}  // namespace table
