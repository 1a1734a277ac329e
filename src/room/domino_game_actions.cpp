#include "domino_game_actions.h"

#include "base_game_actions.h"
#include "net/hubs/room_server_methods.h"
#include "room_data_model.h"

namespace client {

std::string DominoServerGameActions::LogFirstActionAndGetRoomId() {
  _actions->CaptureFirstPlayerAction();
  return _room->RoomId();
}

Task<bool> DominoServerGameActions::Lead(data::DominoTileSchema tile) {
  return _server->LeadAsync(LogFirstActionAndGetRoomId(), tile);
}

Task<bool> DominoServerGameActions::Attack(data::DominoTileSchema tile, int parentTileIndex) {
  return _server->AttackAsync(LogFirstActionAndGetRoomId(), tile, parentTileIndex);
}

Task<bool> DominoServerGameActions::DrawBoneyard(int boneyardSlotIndex) {
  return _server->DrawBoneyardAsync(LogFirstActionAndGetRoomId(), boneyardSlotIndex);
}

}  // namespace client
