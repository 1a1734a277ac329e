/*
 * Declares the two functions that register the competition views and services in a scope.
 */
#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

void RegisterCompetitionViews(Scope& scope);
void RegisterCompetitionServices(Scope& scope);

}  // namespace client
