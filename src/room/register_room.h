#pragma once

#include "client.h"
#include "data/rooms.h"
#include "engine/core/scope.h"

namespace client {

/// What knows of rooms while the player is in none.
void RegisterRoomServices(Scope& scope);

/// What there is once for each room.
void RegisterRoom(Scope& scope, data::RoomType type);

/// What there is while a card game is shown again that was written down.
void RegisterRoomReplay(Scope& scope);

}  // namespace client
