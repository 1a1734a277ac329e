#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// What the network asks of the player.
void RegisterStartupCore(Scope& scope);

/// The views that lead into the lobby, and those that can stop a player.
void RegisterStartupViews(Scope& scope);

/// What leads the player to the lobby, as soon as the scope begins. The other ways to sign in are registered before.
void RegisterStartupServices(Scope& scope);

}  // namespace client
