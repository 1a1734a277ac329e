/*
 * Declares the functions that add profile views and services to a scope.
 */
#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

void RegisterProfileViews(Scope& scope);
void RegisterProfileServices(Scope& scope);

}  // namespace client
