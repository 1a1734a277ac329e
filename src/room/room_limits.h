#pragma once

#include <algorithm>

#include "data/games.h"

namespace client {

// The table makes as many things as these say, so that no server is taken at its word.

void Limit(data::RoomUpdateData& update);
void Limit(data::RoomUpdatePlayerData& player);

void Limit(data::QuarnSettings& settings);
void Limit(data::QuarnRoomGameData& table);
void Limit(data::QuarnRoomPlayerGameData& player);

void Limit(data::DominoSettings& settings);
void Limit(data::DominoRoomGameData& table);
void Limit(data::DominoRoomPlayerGameData& player);

/// Of an update of a room.
template <class Update>
void LimitUpdate(Update& update) {
  Limit(static_cast<data::RoomUpdateData&>(update));
  if (update.GameData) {
    Limit(*update.GameData);
  }
  for (auto& player : update.Players) {
    Limit(static_cast<data::RoomUpdatePlayerData&>(player));
    if (player.GameData) {
      Limit(*player.GameData);
    }
  }
}

}  // namespace client
