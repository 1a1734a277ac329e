#pragma once

#include <filesystem>

#include "client.h"
#include "engine/core/scope.h"

namespace client {

class AppRuntimeConfig;

/// What lasts from a start to the next reset. `assets` is the folder of the texts and presets.
void RegisterCoreServices(Scope& scope, const AppRuntimeConfig& config, const std::filesystem::path& assets);

/// What is there for one signed-in player.
void RegisterGameplayServices(Scope& scope, const AppRuntimeConfig& config);

}  // namespace client
