#pragma once

#include <algorithm>

#include "data/games.h"

namespace client {

// The table creates as many cards, tiles and seats as a room update specifies. These functions limit the numbers in an
// update, so that a faulty update can't make the table create millions of them.

void Sanitize(data::RoomUpdateData& update);
void Sanitize(data::RoomUpdatePlayerData& player);

void Sanitize(data::QuarnSettings& settings);
void Sanitize(data::QuarnRoomGameData& table);
void Sanitize(data::QuarnRoomPlayerGameData& player);

void Sanitize(data::DominoSettings& settings);
void Sanitize(data::DominoRoomGameData& gameData);
void Sanitize(data::DominoRoomPlayerGameData& player);

template <class Update>
void SanitizeUpdate(Update& update) {
  Sanitize(update);
  if (update.GameData) {
    Sanitize(*update.GameData);
  }
  for (auto& player : update.Players) {
    Sanitize(player);
    if (player.GameData) {
      Sanitize(*player.GameData);
    }
  }
}

}  // namespace client
