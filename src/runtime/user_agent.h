#pragma once

#include <string>

namespace device {
class Screen;
}

namespace client {

/// Returns the user agent for all requests, in printable ASCII. Pass an `id` that is used for nothing else, so that
/// requests do not reveal the id that the device signs in with.
std::string GenerateUserAgent(const std::string& id, const device::Screen& screen);

}  // namespace client
