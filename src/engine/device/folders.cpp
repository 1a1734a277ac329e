#include "folders.h"

#include <cstdlib>
#include <string>

namespace device {

namespace {

std::filesystem::path PlaceOf(const char* variable, const char* otherwise) {
  const char* place = std::getenv(variable);
  const char* home = std::getenv("HOME");
  return (place && *place ? std::filesystem::path(place) : std::filesystem::path(home ? home : ".") / otherwise) /
         "quarn-client";
}

}  // namespace

Folders Folders::In(const std::filesystem::path& folder) {
  if (!folder.empty()) {
    return {folder / "data", folder / "cache"};
  }
  return {PlaceOf("XDG_DATA_HOME", ".local/share"), PlaceOf("XDG_CACHE_HOME", ".cache")};
}

}  // namespace device
