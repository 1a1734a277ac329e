/*
 * Declares the functions that add mail popups and services to a scope.
 */
#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

void RegisterMailViews(Scope& scope);
void RegisterMailServices(Scope& scope);

}  // namespace client
