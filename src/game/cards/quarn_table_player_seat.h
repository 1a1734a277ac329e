#pragma once

#include "cards_counter.h"
#include "game/table/table_player_seats_controller.h"

namespace client {

class PlayerCardsZone;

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
