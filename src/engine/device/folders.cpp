#include "folders.h"

#include <cstdlib>

namespace device {

namespace {

std::filesystem::path PlaceOf(const char* variable, const char* otherwise, const std::string& game) {
  const char* place = std::getenv(variable);
  const char* home = std::getenv("HOME");
  return (place && *place ? std::filesystem::path(place) : std::filesystem::path(home ? home : ".") / otherwise) /
         (game + "-client");
}

}  // namespace

Folders Folders::In(const std::filesystem::path& folder, const std::string& game) {
  const std::string other = game == "quarn" ? "domino" : "quarn";
  Folders folders{folder / game / "data", folder / game / "cache", folder / other / "data"};
  if (folder.empty()) {
    folders = {PlaceOf("XDG_DATA_HOME", ".local/share", game), PlaceOf("XDG_CACHE_HOME", ".cache", game),
               PlaceOf("XDG_DATA_HOME", ".local/share", other)};
  }
  for (const std::filesystem::path& each : {folders.data, folders.cache}) {
    std::error_code error;  // who then writes there says so
    std::filesystem::create_directories(each, error);
  }
  return folders;
}

}  // namespace device
