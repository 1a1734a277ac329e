/*
 * Shows the game's description and possible moves, rebuilt on each room update, and clears both
 * while general room data is absent.
 */
#include "plain_table.h"

namespace client {

void PlainTable::OnCreate() {
  _presentedRoom->Updated.Add(this, &PlainTable::Refresh);
  Refresh();
}

void PlainTable::Refresh() {
  bool isKnown = _presentedRoom->GeneralRoomUpdateData();
  _state->SetText(isKnown ? _game->Describe() : "");
  _moves->Show<PlainMoveButton>(isKnown ? _game->FindMoves() : std::vector<PlainGame::Move>());
}

}  // namespace client
