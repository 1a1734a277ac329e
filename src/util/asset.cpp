#include "asset.h"

#include <stdexcept>

#include "engine/core/file.h"

namespace client {

std::string ReadAssetText(const std::filesystem::path& path) {
  std::optional<std::string> text = core::ReadFile(path);
  if (!text) {
    throw std::runtime_error("There is no " + path.string() + ".");
  }
  return std::move(*text);
}

void FailAsset(const std::filesystem::path& path, const std::string& error) {
  throw std::runtime_error(path.string() + " is unreadable: " + error);
}

}  // namespace client
