#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Registers the settings views in the core scope.
void RegisterSettingsViews(Scope& scope);

/// Registers the settings services in the gameplay scope.
void RegisterSettingsServices(Scope& scope);

}  // namespace client
