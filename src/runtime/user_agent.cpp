#include "user_agent.h"

#include <fmt/format.h>

#include "engine/device/facts.h"
#include "engine/device/screen.h"

namespace client {

std::string GenerateUserAgent(const std::string& id, const device::Screen& screen) {
  constexpr int GraphicsVendor = 0;  // OpenGL ES knows the vendors by their names alone
  device::Facts facts = device::Facts::Read();
  device::GraphicsFacts graphics = device::GraphicsFacts::Read();
  std::string text =
      fmt::format("Unity {} ({}; {}; {}; {}; {}; {}; {}; OpenGLES3; {}; {} CPUs; {}x{}/{};", facts.platform, id,
                  facts.model, facts.name, facts.type, graphics.version, GraphicsVendor, graphics.device,
                  facts.processor, facts.processors, screen.Width(), screen.Height(), screen.Density());
  std::erase_if(text, [](char letter) { return letter < ' ' || letter > '~'; });
  return text;
}

}  // namespace client
