/*
 * Sends the local player's domino moves to the server with the current room's id and passes back
 * its answer. Each move calls CaptureFirstPlayerAction before the request, so even a rejected move
 * counts as the first action.
 */
#include "domino_game_actions.h"

#include "base_game_actions.h"
#include "net/hubs/room_server_methods.h"
#include "room_data_model.h"

namespace client {

Task<bool> DominoServerGameActions::Lead(data::DominoTileSchema tile) {
  _actions->CaptureFirstPlayerAction();
  return _server->LeadAsync(_room->RoomId(), tile);
}

Task<bool> DominoServerGameActions::Attack(data::DominoTileSchema tile, int connectionToTileIndex) {
  _actions->CaptureFirstPlayerAction();
  return _server->AttackAsync(_room->RoomId(), tile, connectionToTileIndex);
}

Task<bool> DominoServerGameActions::DrawBoneyard(int boneyardSlotIndex) {
  _actions->CaptureFirstPlayerAction();
  return _server->DrawBoneyardAsync(_room->RoomId(), boneyardSlotIndex);
}

}  // namespace client
