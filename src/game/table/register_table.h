#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Lets the players around a table stand in templates.
void RegisterTableRoom(Scope& scope);

}  // namespace client
