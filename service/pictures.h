#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/draw/picture.h"

namespace service {

/// A part of a picture, in pixels.
struct Part {
  int x = 0;
  int y = 0;
  int width = 0;
  int height = 0;
};

/// A part as a WebP file, so small that no side is longer than `longest`.
std::string MakeFile(const draw::Picture& picture, Part part, int longest);

/// The part around all that can be seen.
Part PaintedPart(const draw::Picture& picture);

/// The faces of players without a photo: animals on colours, as the client draws them.
class Faces {
 public:
  Faces();

  /// A WebP file. It depends on the number alone; after the last face they begin again. Empty if there are none.
  std::string GetFile(std::size_t number, int longest);

 private:
  std::vector<std::filesystem::path> _animals;
  std::map<std::pair<std::size_t, int>, std::string> _files;  // by number and size, as drawing one takes a while
};

}  // namespace service
