#pragma once

#include <string>
#include <string_view>

namespace core {

/// In either alphabet, padded or not. What belongs to neither ends the text.
std::string FromBase64(std::string_view text);

/// In the usual alphabet, padded.
std::string ToBase64(std::string_view bytes);

}  // namespace core
