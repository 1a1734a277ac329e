#pragma once

#include <memory>
#include <optional>
#include <string>

namespace device {

enum class FileType { Picture, Any };

/// A dialog in which the player chooses a file. The module that implements it is loaded on first use.
class FileDialog {
 public:
  /// Throws std::runtime_error if this device has no file dialogs.
  static std::unique_ptr<FileDialog> Open(FileType type);

  virtual ~FileDialog() = default;

  /// Processes pending events. Returns std::nullopt while the dialog is open, then the path of the chosen file, or an
  /// empty string if the player cancelled.
  virtual std::optional<std::string> Poll() = 0;
};

}  // namespace device
