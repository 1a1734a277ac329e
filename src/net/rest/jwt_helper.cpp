#include "jwt_helper.h"

#include <algorithm>

#include "engine/json/json.h"

namespace client {

namespace {

struct Claims {
  std::optional<std::int64_t> Expiration;

  JSON(Named("exp", Expiration))
};

/// None for what is no base64url.
std::optional<std::string> Decode(std::string_view text) {
  constexpr std::string_view Digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_";
  std::string decoded;
  unsigned bits = 0;
  int count = 0;
  for (char c : text.substr(0, text.find('='))) {
    std::size_t digit = Digits.find(c);
    if (digit == std::string_view::npos) {
      return {};
    }
    bits = bits << 6 | static_cast<unsigned>(digit);
    if ((count += 6) >= 8) {
      count -= 8;
      decoded += static_cast<char>(bits >> count);
    }
  }
  return count < 6 ? std::optional(std::move(decoded)) : std::nullopt;
}

}  // namespace

std::optional<std::int64_t> GetTokenExpiration(std::string_view token) {
  if (std::ranges::count(token, '.') != 2) {
    return {};
  }
  std::size_t begin = token.find('.') + 1;
  std::optional<std::string> payload = Decode(token.substr(begin, token.rfind('.') - begin));
  auto claims = payload ? json::FromText<Claims>(*payload, json::Plain) : json::Result<Claims>{{}, "no payload"};
  return claims ? claims->Expiration : std::nullopt;
}

}  // namespace client
