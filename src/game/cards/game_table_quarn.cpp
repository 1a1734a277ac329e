#include "game_table_quarn.h"

#include "quarn_table_player_seat.h"

namespace client {

void GameTable_Quarn::OnCreate() {
  const std::vector<PlayerCardsZone*>& zones = _cardsController->OpponentZones();
  for (std::size_t i = 0; i < std::min(zones.size(), _seats->Seats().size()); ++i) {
    static_cast<QuarnTablePlayerSeat*>(_seats->Seats()[i])->SetCardsZone(*zones[i]);
  }
  GameTableOf::OnCreate();
}

}  // namespace client
