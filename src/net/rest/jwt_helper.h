#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace client {

/// When a token ends, in seconds since 1970. None if it does not tell.
std::optional<std::int64_t> GetTokenExpiration(std::string_view token);

}  // namespace client
