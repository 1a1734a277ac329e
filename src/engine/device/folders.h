#pragma once

#include <filesystem>
#include <string>

namespace device {

/// Where this client keeps its files. Each of several clients at once has its own, and so has each game.
struct Folders {
  std::filesystem::path data;       // what must not be lost
  std::filesystem::path cache;      // what can be loaded again
  std::filesystem::path otherGame;  // its data, if it has ever been started

  /// In `folder`, or in the user's own place for this application if it is empty.
  static Folders In(const std::filesystem::path& folder, const std::string& game = "quarn");
};

}  // namespace device
