#include "game_table_quarn.h"

#include "quarn_table_player_seat.h"

namespace client {

void GameTable_Quarn::OnCreate() {
  const std::vector<PlayerCardsZone*>& hands = _cardsController->OpponentZones();
  const std::vector<TablePlayerSeat*>& seats = _seats->Seats();
  for (std::size_t i = 0; i < std::min(hands.size(), seats.size()); ++i) {
    static_cast<QuarnTablePlayerSeat*>(seats[i])->SetCardsZone(*hands[i]);
  }
  GameTableOf::OnCreate();  // last, because it tells each hand whose it is
}

}  // namespace client
