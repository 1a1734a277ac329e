#include "allowed_tiles.h"

#include <algorithm>

namespace client {

void AllowedTiles::Update() {
  const RoomUpdate<data::DominoGame>& update = _presentedRoom->RoomUpdateData();
  const data::DominoRoomPlayerGameData* player =
      update && update->GameData ? update->GetPlayerGameDataById(_room->SelfPlayerId().value_or(0)) : nullptr;
  _state = player ? player->State : PlayerState::None;
  _possibleLeadTiles.clear();
  if (player && player->Hand && _state == PlayerState::Leader) {
    std::ranges::copy_if(*player->Hand, std::back_inserter(_possibleLeadTiles),
                         [](const data::DominoTileSchema& tile) { return tile.CanBeLeadTile.value_or(false); });
  }
}

bool AllowedTiles::Contains(const data::DominoTileSchema& tile) const {
  return _state == PlayerState::Attacker ||
         (_state == PlayerState::Leader && std::ranges::find(_possibleLeadTiles, tile) != _possibleLeadTiles.end());
}

}  // namespace client
