#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace core {

// Both throw a filesystem_error that names the file.

/// None if there is no such file.
std::optional<std::string> ReadFile(const std::filesystem::path& path);

/// Makes the folder, too. Whatever ends the program or the device meanwhile, the file then holds all of the old text or
/// all of the new one. Only the user can read it.
void WriteFile(const std::filesystem::path& path, std::string_view text);

}  // namespace core
