#pragma once

#include "client.h"
#include "data/rooms.h"
#include "engine/core/scope.h"

namespace client {

/// Registers the views that are available outside a room: the GameReadinessKickPopup and the replay screen.
void RegisterScreensViews(Scope& scope);

/// Registers the screens and the table of a room. `scope` is the scope of the room.
void RegisterScreensInRoom(Scope& scope, data::RoomType type);

/// Registers the screen and the table that replay a recorded card game.
void RegisterScreensInReplay(Scope& scope);

}  // namespace client
