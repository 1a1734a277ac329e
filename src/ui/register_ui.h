#pragma once

#include <filesystem>

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// The stage, what all features build their views from, and the stack and the queues that hold them. `templates` are
/// the folders in which those lie, in `pictures` is what they show.
void RegisterUiCore(Scope& scope, std::vector<std::filesystem::path> templates, const std::filesystem::path& pictures);

}  // namespace client
