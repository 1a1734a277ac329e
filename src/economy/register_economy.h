#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

void RegisterEconomyViews(Scope& scope);
void RegisterEconomyServices(Scope& scope);

}  // namespace client
