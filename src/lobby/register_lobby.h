#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Registers the views of the lobby in the core scope.
void RegisterLobbyViews(Scope& scope);

/// Registers the services of the lobby in the gameplay scope.
void RegisterLobbyServices(Scope& scope);

}  // namespace client
