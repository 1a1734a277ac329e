#pragma once

#include <string>

namespace device {
class Screen;
}

namespace client {

/// Returns the User-Agent header for all requests, in printable ASCII. `publicId` must be used for nothing else,
/// because the device id works like a password and must not be revealed.
std::string GenerateUserAgent(const std::string& publicId, const device::Screen& screen);

}  // namespace client
