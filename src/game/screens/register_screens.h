#pragma once

#include "client.h"
#include "data/rooms.h"
#include "engine/core/scope.h"
#include "runtime/app_runtime_config.h"

namespace client {

/// What is shown of rooms while the player is in none.
void RegisterGamePopups(Scope& scope);

/// The screen of a room at the lobby, and the table behind it, for the scope of that room.
void RegisterGameScreens(Scope& scope, Game game, data::RoomType type);

}  // namespace client
