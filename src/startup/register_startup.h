#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

enum class Game;

/// The views that can stop a player, and what the network asks of the player. For the core scope.
void RegisterStartup(Scope& scope);

/// What leads the player to the lobby, as soon as the scope begins. The other ways to sign in are registered before.
void RegisterStartupRoad(Scope& scope, Game game);

}  // namespace client
