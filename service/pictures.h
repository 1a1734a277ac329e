#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "engine/draw/picture.h"

namespace service {

/// A part of a picture, in pixels.
struct PixelRect {
  int x = 0;
  int y = 0;
  int width = 0;
  int height = 0;
};

/// Encodes a part of a picture as WebP. Shrinks it if one of its sides is longer than `maxSide`.
std::string EncodeWebP(const draw::Picture& picture, PixelRect part, int maxSide);

/// Returns the smallest rectangle that contains all visible pixels. The picture must have at least one.
PixelRect FindVisibleRect(const draw::Picture& picture);

/// Avatars for players without a photo: animals on coloured backgrounds, as in the client.
class DefaultAvatars {
 public:
  DefaultAvatars();

  /// Returns the name that the database stores for an avatar.
  static std::string NameOf(int number) { return "a" + std::to_string(number); }

  /// Returns an avatar as a WebP file, or an empty string if there are no pictures. Any `number` is valid, and the same
  /// number always gives the same avatar.
  std::string GetFile(std::size_t number, int maxSide);

 private:
  std::vector<std::filesystem::path> _animals;
  std::map<std::pair<std::size_t, int>, std::string> _fileCache;  // by avatar and size
};

}  // namespace service
