#pragma once

#include <filesystem>

#include "engine/json/json.h"

namespace client {

/// The text of a file that belongs to the client. Throws std::runtime_error if there is none.
std::string ReadAssetText(const std::filesystem::path& path);

/// Throws std::runtime_error with the path and the reason.
[[noreturn]] void FailAsset(const std::filesystem::path& path, const std::string& error);

/// Reads a record from a file that belongs to the client, where an unknown member is a slip of the pen.
template <class T>
T ReadAsset(const std::filesystem::path& path) {
  auto asset = json::FromText<T>(ReadAssetText(path), json::Rule{.refusesUnknown = true});
  if (!asset) {
    FailAsset(path, asset.error);
  }
  return std::move(*asset);
}

}  // namespace client
