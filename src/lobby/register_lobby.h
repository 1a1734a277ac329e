#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// The lobby with its parts. For the core scope.
void RegisterLobby(Scope& scope);

}  // namespace client
