#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// The hubs of the game that is played, what they tell, and the calls of its tables.
void RegisterHubsServices(Scope& scope);

}  // namespace client
