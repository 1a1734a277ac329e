#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Registers the captcha and the connection notice in the core scope.
void RegisterStartupCore(Scope& scope);

/// Registers the startup views, and those that lock players out, in the core scope.
void RegisterStartupViews(Scope& scope);

/// Registers the startup flow in the gameplay scope. It runs as soon as the scope begins. The other sign-in providers
/// must already be registered.
void RegisterStartupServices(Scope& scope);

}  // namespace client
