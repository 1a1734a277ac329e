#pragma once

#include <filesystem>

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Registers the stage, the shared widgets, and the controllers for screens and popups. `templates` are the template
/// folders, and `picturesFolder` is the folder with the pictures for these templates.
void RegisterUiCore(Scope& scope, std::vector<std::filesystem::path> templates,
                    const std::filesystem::path& picturesFolder);

}  // namespace client
