/*
 * Loads asset text and reports failures as exceptions that name the path, so that callers of the
 * JSON reader get either a value or an error.
 */
#include "asset.h"

#include <stdexcept>

#include "engine/core/file.h"

namespace client {

std::string ReadAssetText(const std::filesystem::path& path) {
  std::optional<std::string> text = core::ReadFile(path);
  if (!text) {
    throw std::runtime_error("File not found: " + path.string());
  }
  return std::move(*text);
}

void ThrowAssetError(const std::filesystem::path& path, const std::string& error) {
  throw std::runtime_error("Can't read " + path.string() + ": " + error);
}

}  // namespace client
