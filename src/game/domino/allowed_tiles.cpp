/*
 * Update copies the local player's state from the presented room data and, for a leader, the tiles
 * marked as possible leads. Contains answers from this copy alone.
 */
#include "allowed_tiles.h"

#include <algorithm>

namespace client {

void AllowedTiles::Update() {
  // Resetting first means that after any early return below, Contains rejects every tile.
  _state = PlayerState::None;
  _possibleLeadTiles.clear();
  const RoomUpdate<data::DominoGame>& update = _presentedRoom->RoomUpdateData();
  if (!update || !update->GameData) {
    return;
  }
  const data::DominoRoomPlayerGameData* player = update->GetPlayerGameDataById(_room->SelfPlayerId());
  if (!player) {
    return;
  }
  _state = player->State;
  if (_state == PlayerState::Leader && player->Hand) {
    std::ranges::copy_if(*player->Hand, std::back_inserter(_possibleLeadTiles),
                         [](const data::DominoTileSchema& tile) { return tile.CanBeLeadTile.value_or(false); });
  }
}

bool AllowedTiles::Contains(const data::DominoTileSchema& tile) const {
  if (_state == PlayerState::Leader) {
    return std::ranges::find(_possibleLeadTiles, tile) != _possibleLeadTiles.end();
  }
  // An attacker gets true for any tile.
  return _state == PlayerState::Attacker;
}

}  // namespace client
