#pragma once

#include <filesystem>

#include "client.h"
#include "engine/core/scope.h"

namespace device {
struct Folders;
}  // namespace device

namespace client {

/// Registers the services that live until the next client reset. Requires device::ProtectedStore, which survives a
/// reset, to be registered already. `assets` contains the translations and presets, `sounds` the clips.
void RegisterSharedCore(Scope& scope, const device::Folders& folders, const std::filesystem::path& assets,
                        const std::filesystem::path& sounds);

/// Registers the services of the signed-in player.
void RegisterSharedServices(Scope& scope);

}  // namespace client
