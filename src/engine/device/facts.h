#pragma once

#include <string>

namespace device {

/// What the client may know of the device on which it runs.
struct Facts {
  std::string platform;  // as in Linux
  std::string model;
  std::string name;  // as the user has named it
  std::string type;  // as in Desktop
  std::string processor;
  int processors = 0;
  int memoryMegabytes = 0;
  std::string language;  // two letters
  std::string region;    // two letters, or empty if the user has not set one

  static Facts Read();
};

/// What is known of the graphics of the present screen.
struct GraphicsFacts {
  std::string vendor;
  std::string device;
  std::string version;

  static GraphicsFacts Read();
};

}  // namespace device
