#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Registers what all features build their screens from.
void InstallWidgets(Scope& scope);

}  // namespace client
