#pragma once

#include "data/games.h"

namespace client {

class DominoPlayerStorageService;
class QuarnPlayerStorageService;

/// With which settings the player last began to play. The first time, the lobby's configuration chooses them, and the
/// colour of the tiles.
data::RoomSettingsOf<data::QuarnGame> GetRoomSettings(const data::QuarnLobbyConfig& config,
                                                      QuarnPlayerStorageService& storage);
data::RoomSettingsOf<data::DominoGame> GetRoomSettings(const data::DominoLobbyConfig& config,
                                                       DominoPlayerStorageService& storage);

}  // namespace client
