#pragma once

#include "client.h"
#include "data/rooms.h"
#include "engine/core/scope.h"
#include "runtime/app_runtime_config.h"

namespace client {

/// What knows of rooms while the player is in none.
void RegisterRoomActions(Scope& scope, Game game);

/// What there is once for each room.
void RegisterRoom(Scope& scope, Game game, data::RoomType type);

/// The same for a card game that was written down.
void RegisterReplay(Scope& scope);

}  // namespace client
