#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Registers the components that the tables of both games use.
void RegisterTableInRoom(Scope& scope);

}  // namespace client
