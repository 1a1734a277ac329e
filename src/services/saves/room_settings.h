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

/// Saves the initial settings for new tables, taken from the lobby configuration, if the player has no settings yet.
/// Also brings settings from older client versions up to date.
void InitializeRoomSettings(const data::QuarnLobbyConfig& config, QuarnPlayerStorageService& storage);
void InitializeRoomSettings(const data::DominoLobbyConfig& config, DominoPlayerStorageService& storage);

}  // namespace client
