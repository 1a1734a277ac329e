#include "folders.h"

#include <cstdlib>

namespace device {

namespace {

/// Returns the folder specified by an environment variable. If it is not set, returns the folder `fallback` in the home
/// folder.
std::filesystem::path XdgFolder(const char* variable, const char* fallback) {
  const char* folder = std::getenv(variable);
  if (folder && *folder) {
    return folder;
  }
  const char* home = std::getenv("HOME");
  return std::filesystem::path(home ? home : ".") / fallback;
}

}  // namespace

Folders Folders::CreateIn(const std::filesystem::path& folder, const std::string& game) {
  const std::string otherGame = game == "quarn" ? "domino" : "quarn";
  Folders folders;
  if (folder.empty()) {
    std::filesystem::path dataFolder = XdgFolder("XDG_DATA_HOME", ".local/share");
    std::filesystem::path cacheFolder = XdgFolder("XDG_CACHE_HOME", ".cache");
    folders = {.data = dataFolder / (game + "-client"),
               .cache = cacheFolder / (game + "-client"),
               .otherGameData = dataFolder / (otherGame + "-client")};
  } else {
    folders = {
        .data = folder / game / "data", .cache = folder / game / "cache", .otherGameData = folder / otherGame / "data"};
  }
  for (const std::filesystem::path& path : {folders.data, folders.cache}) {
    std::error_code error;  // ignored: writing to the folder will report the error
    std::filesystem::create_directories(path, error);
  }
  return folders;
}

}  // namespace device
