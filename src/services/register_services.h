#pragma once

#include <filesystem>

#include "client.h"
#include "engine/core/scope.h"

namespace device {
struct Folders;
}  // namespace device

namespace client {

/// What lasts from a start to the next reset; device::ProtectedStore, which outlives it, is there already. In the
/// folder `assets` are the texts and presets, in `sounds` the clips.
void RegisterSharedCore(Scope& scope, const device::Folders& folders, const std::filesystem::path& assets,
                        const std::filesystem::path& sounds);

/// What is there for one signed-in player.
void RegisterSharedServices(Scope& scope);

}  // namespace client
