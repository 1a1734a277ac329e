/*
 * Signs and checks access tokens with HMAC-SHA256, and hashes other secrets with SHA-256. Sign and
 * Verify both rely on SignatureOf, so a token is valid only if the same secret produces the same
 * text again.
 */
#include "tokens.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>

#include <algorithm>

#include "engine/core/base64.h"

namespace service {

namespace {

constexpr json::Options JsonOptions{.names = json::Names::CamelCase};

const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

// Uses the URL variant of Base64, without padding. A 32-byte hash takes 44 characters in plain
// Base64, the last of them '=', so 43 remain.
std::string ToBase64Url(std::string_view bytes) {
  std::string text = core::ToBase64(bytes);
  std::erase(text, '=');
  std::ranges::replace(text, '+', '-');
  std::ranges::replace(text, '/', '_');
  return text;
}

}  // namespace

std::string Tokens::Sign(const Claims& claims) const {
  std::string text =
      ToBase64Url(R"({"alg":"HS256","typ":"JWT"})") + '.' + ToBase64Url(json::ToText(claims, JsonOptions));
  return text + '.' + SignatureOf(text);
}

std::optional<Claims> Tokens::Verify(std::string_view token) const {
  // Without any dot this is the whole token. The expected token is then longer, so the size check
  // rejects it.
  std::string_view signedText = token.substr(0, token.rfind('.'));
  std::string expectedToken = std::string(signedText) + '.' + SignatureOf(signedText);
  // The sizes must be compared first, because CRYPTO_memcmp reads the same number of bytes from
  // both. Its duration doesn't reveal where they differ.
  bool isValid =
      token.size() == expectedToken.size() && CRYPTO_memcmp(token.data(), expectedToken.data(), token.size()) == 0;
  if (!isValid) {
    return std::nullopt;
  }
  std::string_view payload = signedText.substr(signedText.find('.') + 1);
  return *json::FromText<Claims>(core::FromBase64(payload), JsonOptions);  // valid, because Sign() has written it
}

std::string Tokens::SignatureOf(std::string_view text) const {
  unsigned char signature[EVP_MAX_MD_SIZE];
  unsigned int size = 0;
  HMAC(EVP_sha256(), _secret.data(), static_cast<int>(_secret.size()), Bytes(text), text.size(), signature, &size);
  return ToBase64Url({reinterpret_cast<char*>(signature), size});
}

// Equal secrets give equal digests, so sign-in can search by digest. Changing the hash or the
// encoding would make stored identities impossible to find.
std::string DigestOf(std::string_view secret) {
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned int size = 0;
  EVP_Digest(secret.data(), secret.size(), digest, &size, EVP_sha256(), nullptr);
  return ToBase64Url({reinterpret_cast<char*>(digest), size});
}

}  // namespace service
