#pragma once

#include "engine/core/scope.h"
#include "file_dialog.h"

namespace device {

/// Lets the player choose one of the files on the device.
class UserFiles : public core::Service {
 public:
  /// The path of the file, or an empty one if the player has changed their mind. Throws where there is no such choice.
  virtual core::Task<std::string> Choose(FileType type) = 0;
};

class DesktopUserFiles : public UserFiles {
 public:
  core::Task<std::string> Choose(FileType type) override;
};

}  // namespace device
