/*
 * Links a seat to the zone of its player's cards; SetCardsZone must run before SetState, which
 * dereferences the zone.
 */
#include "quarn_table_player_seat.h"

#include "player_cards_zone.h"

namespace client {

void QuarnTablePlayerSeat::SetCardsZone(PlayerCardsZone& zone) {
  _zone = &zone;
  zone.SetSeat(GetNode(), *_counter);
}

void QuarnTablePlayerSeat::SetState(const data::RoomUpdatePlayerData* player) {
  TablePlayerSeat::SetState(player);
  _zone->SetPlayerId(PlayerId());
}

}  // namespace client
