#include "game_table_quarn.h"

namespace client {

void QuarnTablePlayerSeat::SetCardsZone(PlayerCardsZone& zone) {
  _zone = &zone;
  zone.SetSeat(GetNode(), *_counter);
}

void QuarnTablePlayerSeat::SetState(const data::RoomUpdatePlayerData* player) {
  TablePlayerSeat::SetState(player);
  _zone->SetPlayerId(PlayerId());
}

void GameTable_Quarn::OnCreate() {
  const std::vector<PlayerCardsZone*>& zones = _cards->OpponentsZones();
  for (std::size_t i = 0; i < std::min(zones.size(), _seats->Seats().size()); ++i) {
    static_cast<QuarnTablePlayerSeat*>(_seats->Seats()[i])->SetCardsZone(*zones[i]);
  }
  GameTableOf::OnCreate();
}

}  // namespace client
