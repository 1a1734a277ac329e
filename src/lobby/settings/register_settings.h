#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

class AppRuntimeConfig;

/// The settings and what asks about accounts. For the core scope.
void RegisterSettings(Scope& scope, const AppRuntimeConfig& config);

/// The ways that lead there. For the gameplay scope.
void RegisterSettingsServices(Scope& scope);

}  // namespace client
