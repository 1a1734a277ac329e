#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

void RegisterOffersViews(Scope& scope);
void RegisterOffersServices(Scope& scope);

}  // namespace client
