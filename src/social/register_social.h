/*
 * Declares the functions that add the social views and services to a scope.
 */
#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

void RegisterSocialViews(Scope& scope);
void RegisterSocialServices(Scope& scope);
void RegisterSocialInRoom(Scope& scope);

}  // namespace client
