#include "base64.h"

namespace core {

namespace {

constexpr std::string_view Digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

}  // namespace

std::string FromBase64(std::string_view text) {
  std::string bytes;
  unsigned bits = 0;
  int bitCount = 0;  // in `bits`, not yet written
  for (char c : text) {
    std::size_t digit = Digits.find(c == '-' ? '+' : c == '_' ? '/' : c);
    if (digit == std::string_view::npos) {
      break;
    }
    bits = bits << 6 | static_cast<unsigned>(digit);
    bitCount += 6;
    if (bitCount >= 8) {
      bitCount -= 8;
      bytes += static_cast<char>(bits >> bitCount & 0xFF);
    }
  }
  return bytes;
}

std::string ToBase64(std::string_view bytes) {
  std::string text;
  for (std::size_t i = 0; i < bytes.size(); i += 3) {
    std::string_view part = bytes.substr(i, 3);
    unsigned bits = 0;
    for (std::size_t j = 0; j < 3; ++j) {
      bits = bits << 8 | (j < part.size() ? static_cast<unsigned char>(part[j]) : 0);
    }
    for (std::size_t j = 0; j < 4; ++j) {
      text += j <= part.size() ? Digits[bits >> (18 - 6 * j) & 0x3F] : '=';
    }
  }
  return text;
}

}  // namespace core
