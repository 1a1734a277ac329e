#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Lets the players around a table stand in templates.
void RegisterTable(Scope& scope);

}  // namespace client
