#pragma once

#include <filesystem>
#include <string>

namespace device {

/// The folders in which this client stores its files. Each game has its own.
struct Folders {
  std::filesystem::path data;           // data that must not be lost
  std::filesystem::path cache;          // data that can be downloaded again
  std::filesystem::path otherGameData;  // has the same device id; may not exist

  /// Returns subfolders of `folder` or, if no folder is given, of the user's XDG folders. Clients that run at the same
  /// time need different folders.
  static Folders CreateIn(const std::filesystem::path& folder, const std::string& game = "quarn");
};

}  // namespace device
