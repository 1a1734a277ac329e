#pragma once

#include <filesystem>

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Registers the stage, the widgets that all features share, and the controllers for screens and popups. `templates`
/// are the folders with the templates, and `pictures` is the folder with the pictures that they use.
void RegisterUiCore(Scope& scope, std::vector<std::filesystem::path> templates, const std::filesystem::path& pictures);

}  // namespace client
