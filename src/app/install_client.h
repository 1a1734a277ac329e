#pragma once

#include "client.h"
#include "engine/core/scope.h"
#include "options.h"

namespace client {

/// Registers everything: the engine, its fonts and pictures, and all features.
void InstallClient(Scope& scope, const Options& options);

}  // namespace client
