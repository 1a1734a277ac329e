#pragma once

#include "engine/core/scope.h"
#include "file_dialog.h"

namespace device {

/// Lets the player choose a file.
class FilePicker : public core::Service {
 public:
  /// Returns the path of the chosen file, or an empty string if the player or `token` cancelled the choice. Throws if
  /// this device has no file dialogs.
  virtual core::Task<std::string> Choose(FileType type, core::CancellationToken token = {}) = 0;
};

class DesktopFilePicker : public FilePicker {
 public:
  core::Task<std::string> Choose(FileType type, core::CancellationToken token) override;
};

}  // namespace device
