#pragma once

#include <optional>

#include "engine/json/json.h"

namespace service {

/// The payload of an access token.
struct Claims {
  std::int64_t Player = 0;
  std::int64_t Session = 0;
  std::int64_t ExpiresAt = 0;  // in seconds

  JSON(Named("sub", Player), Named("sid", Session), Named("exp", ExpiresAt))
};

/// Signs and verifies JSON Web Tokens.
class Tokens {
 public:
  explicit Tokens(std::string secret) : _secret(std::move(secret)) {}

  std::string Sign(const Claims& claims) const;

  /// Returns nothing if the signature is invalid. Doesn't check whether the token has expired.
  std::optional<Claims> Verify(std::string_view token) const;

 private:
  std::string SignatureOf(std::string_view text) const;

  std::string _secret;
};

/// Hashes a secret, so that the database doesn't have to store the secret itself.
std::string DigestOf(std::string_view secret);

}  // namespace service
