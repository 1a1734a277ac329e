/*
 * Switches a seat between taken and free, leaving the old avatar in place when the player leaves,
 * so that there is something to fade out.
 */
#include "table_widget_seat.h"

#include "data/lobby_rooms.h"

namespace client {

void TableWidgetSeat::Show(const data::LobbyPlayerPreview* player) {
  if (player) {
    _player->SetOwner(player->Id);
    _player->SetAvatar(player->Avatar, player->HatId);
  }
  _animator->Set("Taken", player != nullptr);
}

}  // namespace client
