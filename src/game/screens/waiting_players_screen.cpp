/*
 * Shows the seat-change hint if the table has more than two seats, decided once on creation.
 */
#include "waiting_players_screen.h"

#include "room/room_data_model.h"

namespace client {

void WaitingPlayersScreen::OnCreate() { _changeSeatHint->SetActive(_room->Seats() > 2); }

}  // namespace client
