#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// What shows players.
void RegisterBadgeViews(Scope& scope);

}  // namespace client
