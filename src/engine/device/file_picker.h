#pragma once

#include "engine/core/scope.h"
#include "file_dialog.h"

namespace device {

/// Lets the player choose a file.
class FilePicker : public core::Service {
 public:
  /// Returns the path of the chosen file, or an empty string if the player cancelled. Throws if this device has no file
  /// dialogs.
  virtual core::Task<std::string> Choose(FileType type) = 0;

  /// Closes the open file dialog, if any, as if the player had cancelled it.
  virtual void Cancel() {}
};

class DesktopFilePicker : public FilePicker {
 public:
  core::Task<std::string> Choose(FileType type) override;
  void Cancel() override { ++_cancelCount; }

 private:
  int _cancelCount = 0;
};

}  // namespace device
