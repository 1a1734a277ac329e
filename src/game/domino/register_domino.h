#pragma once

#include <filesystem>

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// How tiles move, for as long as somebody plays with them. The folder `assets` has the documents.
void RegisterDominoServices(Scope& scope, const std::filesystem::path& assets);

/// The table of a room.
void RegisterDominoRoom(Scope& scope);

}  // namespace client
