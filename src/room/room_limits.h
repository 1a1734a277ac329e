#pragma once

#include <algorithm>

#include "data/games.h"

namespace client {

// The table creates as many objects as an update specifies, so these functions limit its numbers instead of trusting
// the server.

void Sanitize(data::RoomUpdateData& update);
void Sanitize(data::RoomUpdatePlayerData& player);

void Sanitize(data::QuarnSettings& settings);
void Sanitize(data::QuarnRoomGameData& table);
void Sanitize(data::QuarnRoomPlayerGameData& player);

void Sanitize(data::DominoSettings& settings);
void Sanitize(data::DominoRoomGameData& table);
void Sanitize(data::DominoRoomPlayerGameData& player);

template <class Update>
void SanitizeUpdate(Update& update) {
  Sanitize(static_cast<data::RoomUpdateData&>(update));
  if (update.GameData) {
    Sanitize(*update.GameData);
  }
  for (auto& player : update.Players) {
    Sanitize(static_cast<data::RoomUpdatePlayerData&>(player));
    if (player.GameData) {
      Sanitize(*player.GameData);
    }
  }
}

}  // namespace client
