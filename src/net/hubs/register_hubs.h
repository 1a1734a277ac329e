#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Registers the connections to the hubs for the current game, and the services that use them.
void RegisterHubsServices(Scope& scope);

}  // namespace client
