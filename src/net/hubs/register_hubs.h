#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Registers the connections to the current game's server hubs, and the services that use these connections.
void RegisterHubsServices(Scope& scope);

}  // namespace client
