#pragma once

#include "cards_counter.h"
#include "game/table/table_player_seats_controller.h"

namespace client {

class PlayerCardsZone;

/// A seat at the card table that also shows how many cards the player holds.
class QuarnTablePlayerSeat : public TablePlayerSeat {
 public:
  void SetCardsZone(PlayerCardsZone& zone);
  void SetState(const data::RoomUpdatePlayerData* player) override;

 private:
  Child<CardsCounter> _counter{"counter"};
  WeakRef<PlayerCardsZone> _zone;
};

}  // namespace client
