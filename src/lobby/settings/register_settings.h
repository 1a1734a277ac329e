#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// The settings and what asks about accounts. For the core scope.
void RegisterSettingsViews(Scope& scope);

/// The ways that lead there. For the gameplay scope.
void RegisterSettingsServices(Scope& scope);

}  // namespace client
