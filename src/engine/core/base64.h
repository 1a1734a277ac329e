#pragma once

#include <string>
#include <string_view>

namespace core {

/// Decodes standard and URL-safe Base64, padded or not. Stops at the first character that is not Base64.
std::string FromBase64(std::string_view text);

/// Encodes with the standard alphabet and padding.
std::string ToBase64(std::string_view bytes);

}  // namespace core
