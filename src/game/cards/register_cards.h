#pragma once

#include <filesystem>

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// How cards look and move, for as long as somebody plays with them. The folder `assets` has the documents, `made` what
/// the build makes of the pictures.
void RegisterCardsServices(Scope& scope, const std::filesystem::path& assets, const std::filesystem::path& made);

/// The table of a room, and what stands before it on the screen.
void RegisterCardsRoom(Scope& scope);

}  // namespace client
