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

/// Returns the settings of the player's last game or, the first time, the defaults from the lobby configuration. Also
/// saves them, because the client reads them from the storage afterwards.
data::RoomSettingsOf<data::QuarnGame> GetRoomSettings(const data::QuarnLobbyConfig& config,
                                                      QuarnPlayerStorageService& storage);
data::RoomSettingsOf<data::DominoGame> GetRoomSettings(const data::DominoLobbyConfig& config,
                                                       DominoPlayerStorageService& storage);

}  // namespace client
