#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Registers the lobby views in the core scope.
void RegisterLobbyViews(Scope& scope);

/// Registers the lobby services in the gameplay scope.
void RegisterLobbyServices(Scope& scope);

}  // namespace client
