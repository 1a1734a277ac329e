#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace core {

// On failure, these functions throw a std::filesystem::filesystem_error that contains the path.

/// Returns nullopt if the file does not exist.
std::optional<std::string> ReadFile(const std::filesystem::path& path);

/// Replaces the file atomically: after a crash or power failure, it contains either the old text or the new one.
/// Creates missing folders. Only the user can read the file.
void WriteFile(const std::filesystem::path& path, std::string_view text);

}  // namespace core
