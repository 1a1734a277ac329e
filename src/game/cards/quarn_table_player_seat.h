#pragma once

#include "game/table/game_table.h"
#include "game_cards_controller.h"

namespace client {

/// A player and the number of his cards.
class QuarnTablePlayerSeat : public TablePlayerSeat {
 public:
  /// Where his cards are.
  void SetCardsZone(PlayerCardsZone& zone);
  void SetState(const data::RoomUpdatePlayerData* player) override;

 private:
  Child<CardsCounter> _counter{"counter"};
  Ref<PlayerCardsZone> _zone;
};

}  // namespace client
