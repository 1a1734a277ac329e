/*
 * Builds a user agent in the style of a Unity client from the device, graphics and screen data.
 */
#include "user_agent.h"

#include <fmt/format.h>

#include "engine/device/device_info.h"
#include "engine/device/screen.h"

namespace client {

std::string GenerateUserAgent(const std::string& publicId, const device::Screen& screen) {
  constexpr int UnknownGraphicsVendor = 0;  // OpenGL ES reports vendor names, not ids
  device::DeviceInfo deviceInfo = device::DeviceInfo::Read();
  device::GraphicsInfo graphics = device::GraphicsInfo::Read();
  // The closing parenthesis is missing, as in older clients.
  std::string text = fmt::format("Unity {} ({}; {}; {}; {}; {}; {}; {}; OpenGLES3; {}; {} CPUs; {}x{}/{};",
                                 deviceInfo.platform, publicId, deviceInfo.model, deviceInfo.name, deviceInfo.type,
                                 graphics.version, UnknownGraphicsVendor, graphics.device, deviceInfo.processor,
                                 deviceInfo.processorCount, screen.Width(), screen.Height(), screen.Dpi());
  auto isUnprintable = [](char character) { return character < ' ' || character > '~'; };
  // Drops each byte outside printable ASCII, including line breaks, so "Café" in UTF-8 becomes
  // "Caf". This works whether char is signed or not: a byte above 127 is either negative, and so
  // below the space, or greater than '~'.
  std::erase_if(text, isUnprintable);
  return text;
}

}  // namespace client
