#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

class AppRuntimeConfig;

/// The lobby with its parts. For the core scope.
void RegisterLobby(Scope& scope, const AppRuntimeConfig& config);

/// What the lobby knows of tables. For the gameplay scope.
void RegisterLobbyServices(Scope& scope, const AppRuntimeConfig& config);

}  // namespace client
