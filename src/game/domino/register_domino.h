#pragma once

#include <filesystem>

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Registers the services that are shared by all Domino tables. `assets` is the folder with the presets.
void RegisterDominoServices(Scope& scope, const std::filesystem::path& assets);

/// Registers the components of the Domino table. `scope` is the scope of a room.
void RegisterDominoInRoom(Scope& scope);

}  // namespace client
