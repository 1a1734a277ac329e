#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// The lobby with its parts. For the core scope.
void RegisterLobbyViews(Scope& scope);

/// What the lobby knows of tables. For the gameplay scope.
void RegisterLobbyServices(Scope& scope);

}  // namespace client
