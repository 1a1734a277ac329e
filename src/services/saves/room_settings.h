#pragma once

#include <concepts>
#include <type_traits>

#include "data/games.h"

namespace client {

class DominoPlayerStorageService;
class QuarnPlayerStorageService;

/// Keeps the save of the player in this game.
template <class Game>
using PlayerStorageOf =
    std::conditional_t<std::same_as<Game, data::QuarnGame>, QuarnPlayerStorageService, DominoPlayerStorageService>;

/// With which settings the player last began to play. The first time, the lobby's configuration chooses them, and the
/// colour of the tiles.
data::RoomSettingsOf<data::QuarnGame> GetRoomSettings(const data::QuarnLobbyConfig& config,
                                                      QuarnPlayerStorageService& storage);
data::RoomSettingsOf<data::DominoGame> GetRoomSettings(const data::DominoLobbyConfig& config,
                                                       DominoPlayerStorageService& storage);

}  // namespace client
