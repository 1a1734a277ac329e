#pragma once

#include <filesystem>

#include "engine/json/json.h"

namespace client {

/// Returns the text of an asset. Throws std::runtime_error if the file does not exist.
std::string ReadAssetText(const std::filesystem::path& path);

/// Throws a std::runtime_error that contains the path and the error.
[[noreturn]] void ThrowAssetError(const std::filesystem::path& path, const std::string& error);

/// Parses a JSON asset. Throws std::runtime_error if it contains unknown members, because they are probably typos.
template <class T>
T ReadAsset(const std::filesystem::path& path) {
  auto asset = json::FromText<T>(ReadAssetText(path), json::Options{.rejectsUnknownMembers = true});
  if (!asset) {
    ThrowAssetError(path, asset.error);
  }
  return std::move(*asset);
}

}  // namespace client
