/*
 * Declares the functions that register photo views and services separately.
 */
#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

void RegisterPhotosViews(Scope& scope);
void RegisterPhotosServices(Scope& scope);

}  // namespace client
