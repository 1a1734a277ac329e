#pragma once

#include <filesystem>

#include "engine/json/json.h"

namespace client {

/// Returns the text of an asset. Throws std::runtime_error if the file does not exist.
std::string ReadAssetText(const std::filesystem::path& path);

/// Throws std::runtime_error with the path and the reason.
[[noreturn]] void ThrowAssetError(const std::filesystem::path& path, const std::string& error);

/// Reads a record from an asset. Throws std::runtime_error for unknown members, because they are probably typos.
template <class T>
T ReadAsset(const std::filesystem::path& path) {
  auto asset = json::FromText<T>(ReadAssetText(path), json::Options{.rejectsUnknownMembers = true});
  if (!asset) {
    ThrowAssetError(path, asset.error);
  }
  return std::move(*asset);
}

}  // namespace client
