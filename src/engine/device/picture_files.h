#pragma once

#include "engine/core/scope.h"

namespace device {

/// Lets the player choose one of the pictures on the device.
class PictureFiles : public core::Service {
 public:
  /// The path of the file, or an empty one if the player has changed their mind. Throws where there is no such choice.
  virtual core::Task<std::string> Choose() = 0;
};

class DesktopPictureFiles : public PictureFiles {
 public:
  core::Task<std::string> Choose() override;
};

}  // namespace device
