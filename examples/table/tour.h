#pragma once

#include <filesystem>

namespace table {

/// Plays without a window, and saves numbered pictures of it.
void MakeTour(const std::filesystem::path& folder);

}  // namespace table
