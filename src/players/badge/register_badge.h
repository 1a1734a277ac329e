/*
 * Declares the function that registers the badge components in a scope.
 */
#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

void RegisterBadgeViews(Scope& scope);

}  // namespace client
