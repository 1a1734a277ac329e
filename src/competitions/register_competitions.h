#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

void RegisterCompetitionsViews(Scope& scope);
void RegisterCompetitionsServices(Scope& scope);

}  // namespace client
