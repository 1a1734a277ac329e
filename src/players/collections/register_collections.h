/*
 * Declares how the collections' views and services enter a scope.
 */
#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

void RegisterCollectionsViews(Scope& scope);
void RegisterCollectionsServices(Scope& scope);

}  // namespace client
