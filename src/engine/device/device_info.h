#pragma once

#include <string>

namespace device {

/// Describes the device on which the client runs.
struct DeviceInfo {
  std::string platform;  // for example "Linux"
  std::string model;
  std::string name;  // given by the user
  std::string type;  // for example "Desktop"
  std::string processor;
  int processorCount = 0;
  int memoryMegabytes = 0;
  std::string language;  // two letters
  std::string region;    // two letters, or empty if the user has not set one

  static DeviceInfo Read();
};

/// Describes the OpenGL driver. Reading it requires a current OpenGL context.
struct GraphicsInfo {
  std::string vendor;
  std::string device;
  std::string version;

  static GraphicsInfo Read();
};

}  // namespace device
