#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace client {

/// Returns the expiry time of a token, in seconds since 1970, or std::nullopt if the token has none.
std::optional<std::int64_t> GetTokenExpiration(std::string_view token);

}  // namespace client
