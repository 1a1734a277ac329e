#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// What the views of the card table need.
void RegisterCards(Scope& scope);

}  // namespace client
