#pragma once

#include <filesystem>

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Registers the services that are shared by all tables of the card game. `assets` contains the source files, and
/// `generatedAssets` the pictures that the build creates from them.
void RegisterCardsServices(Scope& scope, const std::filesystem::path& assets,
                           const std::filesystem::path& generatedAssets);

/// Registers the components of the card table and its controls. `scope` is the scope of a room.
void RegisterCardsInRoom(Scope& scope);

}  // namespace client
