#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// What players see of their chips, of the shop and of ads. For the core scope.
void RegisterEconomyViews(Scope& scope);

/// The shop is that of the store for which the client was built.
void RegisterEconomyServices(Scope& scope);

}  // namespace client
