#pragma once

#include <concepts>
#include <type_traits>

#include "data/games.h"

namespace client {

class DominoPlayerStorageService;
class QuarnPlayerStorageService;

/// The service that stores the player's data for `Game`.
template <class Game>
using PlayerStorageOf =
    std::conditional_t<std::same_as<Game, data::QuarnGame>, QuarnPlayerStorageService, DominoPlayerStorageService>;

/// Returns the settings of the player's last game. The first time, saves the defaults from the lobby configuration, and
/// returns them.
data::RoomSettingsOf<data::QuarnGame> GetRoomSettings(const data::QuarnLobbyConfig& config,
                                                      QuarnPlayerStorageService& storage);
data::RoomSettingsOf<data::DominoGame> GetRoomSettings(const data::DominoLobbyConfig& config,
                                                       DominoPlayerStorageService& storage);

}  // namespace client
