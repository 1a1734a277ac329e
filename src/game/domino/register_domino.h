#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// The views of the Domino table.
void RegisterDomino(Scope& scope);

}  // namespace client
