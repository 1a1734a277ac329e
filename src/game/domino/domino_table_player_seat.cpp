/*
 * Ties a seat to its player's tile zone, which reports the count to display. SetTilesZone must
 * come before SetState, which passes the player on to the zone.
 */
#include "domino_table_player_seat.h"

namespace client {

void DominoTablePlayerSeat::SetTilesZone(PlayerTilesZone& zone) {
  _zone = &zone;
  zone.SetSeat(GetNode(), _bottomNodeName);
  zone.CountChanged.Add(this, &DominoTablePlayerSeat::ShowCount);
  // Hides the counter until the zone reports a count.
  ShowCount({});
}

void DominoTablePlayerSeat::SetState(const data::RoomUpdatePlayerData* player) {
  TablePlayerSeat::SetState(player);
  _zone->SetPlayerId(PlayerId());
}

void DominoTablePlayerSeat::ShowCount(std::optional<int> count) {
  _countContainer->SetActive(count.has_value());
  _countText->SetText(std::to_string(count.value_or(0)));
}

}  // namespace client
