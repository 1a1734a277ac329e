#pragma once

#include <filesystem>

#include "engine/core/object.h"

namespace device {

/// Receives links with this application's URL scheme. For each link, the desktop starts a new process, which sends the
/// link to the running clients and exits.
class DeepLinks : public core::Service {
 public:
  DeepLinks();

  core::Event<std::string> Opened;

  void OnTick() override;
  void OnDispose() override;

  /// Sends a link to all running clients of this user and returns their number. If `link` is empty, only counts the
  /// clients.
  static int Send(const std::string& link);

 private:
  std::filesystem::path _path;
  int _socket;
};

}  // namespace device
