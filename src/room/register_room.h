#pragma once

#include "client.h"
#include "data/rooms.h"
#include "engine/core/scope.h"

namespace client {

/// Registers the services that manage rooms and outlive them.
void RegisterRoomServices(Scope& scope);

/// Registers the services of a single room.
void RegisterRoom(Scope& scope, data::RoomType type);

/// Registers the services for replaying a recorded card game.
void RegisterRoomReplay(Scope& scope);

}  // namespace client
