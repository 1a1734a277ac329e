#pragma once

#include <filesystem>

#include "client.h"
#include "engine/core/scope.h"

namespace device {
struct Folders;
}  // namespace device

namespace client {

class AppRuntimeConfig;

/// What lasts from a start to the next reset; device::ProtectedStore, which outlives it, is there already. In the
/// folder `assets` are the texts and presets, in `sounds` the clips.
void RegisterCoreServices(Scope& scope, const AppRuntimeConfig& config, const device::Folders& folders,
                          const std::filesystem::path& assets, const std::filesystem::path& sounds);

/// What is there for one signed-in player.
void RegisterGameplayServices(Scope& scope, const AppRuntimeConfig& config);

}  // namespace client
