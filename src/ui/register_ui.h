#pragma once

#include <filesystem>

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// The stage, what all features build their views from, and the stack and the queues that hold them. In the folder
/// `assets` are the templates, in `pictures` what they show.
void RegisterUi(Scope& scope, const std::filesystem::path& assets, const std::filesystem::path& pictures);

}  // namespace client
