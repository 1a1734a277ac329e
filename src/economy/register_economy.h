#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Registers the wallet, shop and ad views in the core scope.
void RegisterEconomyViews(Scope& scope);

/// Registers the wallet, VIP and the shop in the gameplay scope.
void RegisterEconomyServices(Scope& scope);

}  // namespace client
