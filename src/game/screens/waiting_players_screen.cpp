#include "waiting_players_screen.h"

#include "room/room_data_model.h"

namespace client {

void WaitingPlayersScreen::OnCreate() {
  _room->Updated.Add(this, &WaitingPlayersScreen::Refresh);
  Refresh();
}

/// After a game all may still be there.
void WaitingPlayersScreen::Refresh() {
  const data::RoomUpdateData* update = _room->RoomUpdateData();
  int free = update ? _room->Seats() - static_cast<int>(update->GetPlayers().size()) : 0;
  _changeSeat->SetActive(free > 0 && _room->Seats() > 2);
  _inviteFriends->SetActive(free > 0);
}

}  // namespace client
