#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

class AppRuntimeConfig;

/// The hubs of the game that is played, what they tell, and the calls of its tables.
void RegisterHubs(Scope& scope, const AppRuntimeConfig& config);

}  // namespace client
