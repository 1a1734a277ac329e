#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// The views that can stop a player, and what the network asks of the player. For the core scope.
void RegisterStartup(Scope& scope);

/// What leads the player to the lobby, as soon as the scope begins.
void RegisterStartupRoad(Scope& scope);

}  // namespace client
