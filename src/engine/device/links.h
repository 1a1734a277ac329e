#pragma once

#include <filesystem>

#include "engine/core/object.h"

namespace device {

/// Links that the system hands to this application, as they have its own scheme. A desktop starts it once more for
/// each; that start sends the link to those that run, and ends.
class Links : public core::Service {
 public:
  Links();

  core::Event<std::string> Opened;

  void OnTick() override;
  void OnDispose() override;

  /// Hands a link to all clients of this user, and tells how many there are. An empty one does nothing there.
  static int Send(const std::string& link);

 private:
  std::filesystem::path _path;
  int _socket;
};

}  // namespace device
