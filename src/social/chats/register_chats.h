/*
 * Declares the functions that put the chat views and the chat services into a scope.
 */
#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

void RegisterChatsViews(Scope& scope);
void RegisterChatsServices(Scope& scope);

}  // namespace client
