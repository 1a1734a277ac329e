/*
 * Declares the functions that add offer views and services to a scope.
 */
#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

void RegisterOfferViews(Scope& scope);
void RegisterOffersServices(Scope& scope);

}  // namespace client
