/*
 * Converts between bytes and Base64 text through a small bit buffer. Decoding adds 6 bits per
 * digit and removes 8 per byte, while encoding packs 3 bytes into 24 bits and cuts them into 4
 * digits. Both use the same table, where the position of a digit is its value.
 */
#include "base64.h"

namespace core {

namespace {

constexpr std::string_view Digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

/// Converts a digit of URL-safe Base64 to standard Base64. Only two digits differ.
char ToStandardBase64Digit(char urlSafeDigit) {
  switch (urlSafeDigit) {
    case '-':
      return '+';
    case '_':
      return '/';
    default:
      return urlSafeDigit;
  }
}

}  // namespace

std::string FromBase64(std::string_view text) {
  std::string bytes;
  unsigned bits = 0;
  int pendingBits = 0;  // in `bits`, not yet written
  for (char c : text) {
    std::size_t digit = Digits.find(ToStandardBase64Digit(c));
    if (digit == std::string_view::npos) {
      break;
    }
    bits = bits << 6 | static_cast<unsigned>(digit);
    pendingBits += 6;
    if (pendingBits >= 8) {
      pendingBits -= 8;
      // Bits that were already written stay in `bits` above the pending ones, so the mask has to
      // remove them.
      bytes += static_cast<char>(bits >> pendingBits & 0xFF);
    }
  }
  // Fewer than 8 leftover bits are dropped: "QQ" holds 12 bits, which give the byte 'A' and 4
  // unused bits.
  return bytes;
}

std::string ToBase64(std::string_view bytes) {
  std::string text;
  for (std::size_t i = 0; i < bytes.size(); i += 3) {
    std::string_view group = bytes.substr(i, 3);
    unsigned bits = 0;
    for (std::size_t j = 0; j < 3; ++j) {
      unsigned char byte = j < group.size() ? group[j] : 0;
      bits = bits << 8 | byte;
    }
    for (std::size_t j = 0; j < 4; ++j) {
      bool isPadding = j > group.size();  // n bytes need n + 1 digits
      // The first digit is in bits 18 to 23. The single byte 'A' becomes "QQ==".
      text += isPadding ? '=' : Digits[bits >> (18 - 6 * j) & 0x3F];
    }
  }
  return text;
}

}  // namespace core
