#pragma once

#include <memory>
#include <optional>
#include <string>

namespace device {

/// A window of the desktop in which the player chooses a picture. What makes it is loaded with the first one.
class FileDialog {
 public:
  /// Throws std::runtime_error where there can be none.
  static std::unique_ptr<FileDialog> Open();

  virtual ~FileDialog() = default;

  /// Lets it go on. Gives the path of the file when it is over, empty if nothing was chosen.
  virtual std::optional<std::string> Step() = 0;
};

}  // namespace device
