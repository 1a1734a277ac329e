/*
 * Declares separate entry points for registering the developer views and services.
 */
#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

void RegisterDevelopersViews(Scope& scope);
void RegisterDevelopersServices(Scope& scope);

}  // namespace client
