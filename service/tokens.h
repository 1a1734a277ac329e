#pragma once

#include <optional>

#include "engine/json/json.h"

namespace service {

/// What a token says of its owner.
struct Claims {
  std::int64_t Player = 0;
  std::int64_t Session = 0;
  std::int64_t ExpiresAt = 0;  // in seconds

  JSON(Named("sub", Player), Named("sid", Session), Named("exp", ExpiresAt))
};

/// Makes JSON web tokens, and knows its own again.
class Tokens {
 public:
  explicit Tokens(std::string secret) : _secret(std::move(secret)) {}

  std::string Sign(const Claims& claims) const;

  /// None if somebody else has made it. It may have expired.
  std::optional<Claims> Read(std::string_view token) const;

 private:
  std::string SignatureOf(std::string_view text) const;

  std::string _secret;
};

/// Stands for a secret in the database, which has no use for the secret itself.
std::string DigestOf(std::string_view secret);

}  // namespace service
