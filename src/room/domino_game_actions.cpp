#include "domino_game_actions.h"

#include "base_game_actions.h"
#include "net/hubs/room_server_methods.h"
#include "room_data_model.h"

namespace client {

std::string DominoServerGameActions::RoomForMove() {
  _actions->CaptureFirstPlayerAction();
  return _room->RoomId();
}

Task<bool> DominoServerGameActions::Lead(data::DominoTileSchema tile) {
  return _server->LeadAsync(RoomForMove(), tile);
}

Task<bool> DominoServerGameActions::Attack(data::DominoTileSchema tile, int connectionToTileIndex) {
  return _server->AttackAsync(RoomForMove(), tile, connectionToTileIndex);
}

Task<bool> DominoServerGameActions::DrawBoneyard(int boneyardSlotIndex) {
  return _server->DrawBoneyardAsync(RoomForMove(), boneyardSlotIndex);
}

}  // namespace client
