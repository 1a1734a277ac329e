#pragma once

#include <filesystem>

#include "client.h"
#include "engine/core/scope.h"

namespace device {
struct Folders;
}  // namespace device

namespace client {

/// Registers the services that live until the next client reset. device::ProtectedStore must already be registered.
/// `assets` is the folder with the translations and presets, and `sounds` is the folder with the audio clips.
void RegisterCoreServices(Scope& scope, const device::Folders& folders, const std::filesystem::path& assets,
                          const std::filesystem::path& sounds);

/// Registers the services that live as long as the gameplay scope, including those with which the player signs in.
void RegisterGameplayServices(Scope& scope);

}  // namespace client
