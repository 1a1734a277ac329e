#pragma once

#include "client.h"
#include "data/rooms.h"
#include "engine/core/scope.h"

namespace client {

/// What is shown of rooms while the player is in none.
void RegisterScreensViews(Scope& scope);

/// The screen of a room at the lobby, and the table behind it, for the scope of that room.
void RegisterScreensRoom(Scope& scope, data::RoomType type);

/// The screen that shows a card game that was written down, and the table behind it.
void RegisterScreensReplay(Scope& scope);

}  // namespace client
