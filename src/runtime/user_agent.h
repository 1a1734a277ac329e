#pragma once

#include <string>

namespace device {
class Screen;
}

namespace client {

/// What the client tells every server of the device: printable ASCII only. `id` is made for this alone, so that nobody
/// learns by what the device signs in.
std::string GenerateUserAgent(const std::string& id, const device::Screen& screen);

}  // namespace client
