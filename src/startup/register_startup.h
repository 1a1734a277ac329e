#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Registers the services for captchas and for the connection notice in the core scope.
void RegisterStartupCore(Scope& scope);

/// Registers the startup views in the core scope, including those for bans, maintenance and required updates.
void RegisterStartupViews(Scope& scope);

/// Registers the startup flow in the gameplay scope. The flow starts as soon as the scope does. All sign-in providers
/// from other features must already be registered.
void RegisterStartupServices(Scope& scope);

}  // namespace client
