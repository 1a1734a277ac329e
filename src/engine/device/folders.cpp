#include "folders.h"

#include <cstdlib>

namespace device {

namespace {

std::filesystem::path XdgFolder(const char* variable, const char* fallback, const std::string& game) {
  const char* folder = std::getenv(variable);
  const char* home = std::getenv("HOME");
  return (folder && *folder ? std::filesystem::path(folder) : std::filesystem::path(home ? home : ".") / fallback) /
         (game + "-client");
}

}  // namespace

Folders Folders::CreateIn(const std::filesystem::path& folder, const std::string& game) {
  const std::string otherGame = game == "quarn" ? "domino" : "quarn";
  Folders folders{folder / game / "data", folder / game / "cache", folder / otherGame / "data"};
  if (folder.empty()) {
    folders = {XdgFolder("XDG_DATA_HOME", ".local/share", game), XdgFolder("XDG_CACHE_HOME", ".cache", game),
               XdgFolder("XDG_DATA_HOME", ".local/share", otherGame)};
  }
  for (const std::filesystem::path& path : {folders.data, folders.cache}) {
    std::error_code error;  // ignored: writing to the folder will report the error
    std::filesystem::create_directories(path, error);
  }
  return folders;
}

}  // namespace device
