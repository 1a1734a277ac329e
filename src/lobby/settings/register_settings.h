#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Registers the views of the settings in the core scope.
void RegisterSettingsViews(Scope& scope);

/// Registers the services that open these views in the gameplay scope.
void RegisterSettingsServices(Scope& scope);

}  // namespace client
