#include "table_widget_seat.h"

#include "data/lobby_rooms.h"

namespace client {

void TableWidgetSeat::Show(const data::LobbyPlayerPreview* player, int freeSeats) {
  if (player) {
    Node& name = _name->GetNode();
    scene::Placement placement = name.GetPlacement();
    placement.axes[Width].to = static_cast<float>(1 + freeSeats);
    name.SetPlacement(placement);
    _player->SetOwner(player->Id);
    _player->SetAvatar(player->Avatar, player->HatId);
    _name->SetData(player->Name, player->ProfileStatusId);
  }
  _animator->Set("Taken", player != nullptr);
}

}  // namespace client
