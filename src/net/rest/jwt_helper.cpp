/*
 * Takes the second of a token's three dot-separated parts, decodes it from Base64 and reads the
 * `exp` claim from its JSON.
 */
#include "jwt_helper.h"

#include <algorithm>

#include "engine/core/base64.h"
#include "engine/json/json.h"

namespace client {

namespace {

struct Claims {
  std::optional<std::int64_t> Expiration;

  JSON(Named("exp", Expiration))
};

}  // namespace

std::optional<std::int64_t> GetTokenExpiration(std::string_view token) {
  if (std::ranges::count(token, '.') != 2) {
    return {};
  }
  // For "aa.bbb.c", `begin` is 3 and the last dot is at 6, so the payload is "bbb".
  std::size_t begin = token.find('.') + 1;
  std::string_view payload = token.substr(begin, token.rfind('.') - begin);
  auto claims = json::FromText<Claims>(core::FromBase64(payload), json::Plain);
  return claims ? claims->Expiration : std::nullopt;
}

}  // namespace client
