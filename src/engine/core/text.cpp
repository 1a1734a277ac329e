#include "text.h"

#include <fmt/args.h>
#include <fmt/format.h>

#include <algorithm>
#include <bit>

namespace core {

namespace {

constexpr std::string_view Whitespace = " \t\r\n\v\f";
constexpr std::string_view Unreserved = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-._~";

char ToLower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 'a' - 'A') : c; }

}  // namespace

std::string Format(std::string_view text, std::initializer_list<Argument> arguments) {
  if (arguments.size() == 0) {
    return std::string(text);
  }
  fmt::dynamic_format_arg_store<fmt::format_context> store;
  for (const Argument& argument : arguments) {
    std::visit([&](const auto& value) { store.push_back(value); }, argument.Value());
  }
  try {
    return fmt::vformat(text, store);
  } catch (const fmt::format_error&) {
    return std::string(text);
  }
}

std::string ToLowerCase(std::string_view text) {
  std::string lower(text);
  std::ranges::transform(lower, lower.begin(), ToLower);
  return lower;
}

bool EqualsIgnoringCase(std::string_view one, std::string_view other) {
  return one.size() == other.size() && std::ranges::equal(one, other, {}, ToLower, ToLower);
}

std::string_view Trim(std::string_view text) {
  std::size_t begin = std::min(text.find_first_not_of(Whitespace), text.size());
  return text.substr(begin, text.find_last_not_of(Whitespace) + 1 - begin);
}

std::string PercentEncode(std::string_view text) {
  std::string encoded;
  for (char c : text) {
    if (Unreserved.find(c) != std::string_view::npos) {
      encoded += c;
    } else {
      encoded += fmt::format("%{:02X}", static_cast<unsigned char>(c));
    }
  }
  return encoded;
}

char32_t TakeCharacter(std::string_view& text) {
  auto leadByte = static_cast<unsigned char>(text[0]);
  text.remove_prefix(1);
  if (leadByte < 0x80) {
    return leadByte;
  }
  std::size_t continuationBytes = std::countl_one(leadByte) - 1;
  char32_t character = leadByte & (0x3F >> continuationBytes);
  std::size_t bytesRead = 0;
  while (bytesRead < std::min(continuationBytes, text.size()) && (text[bytesRead] & 0xC0) == 0x80) {
    character = character << 6 | (text[bytesRead++] & 0x3F);
  }
  text.remove_prefix(bytesRead);
  constexpr char32_t MinCodePoints[] = {0x80, 0x80, 0x800, 0x10000};
  bool isWellFormed =
      bytesRead == continuationBytes && continuationBytes <= 3 && character >= MinCodePoints[continuationBytes];
  bool isValidCodePoint = character < 0xD800 || (character > 0xDFFF && character <= 0x10FFFF);
  return isWellFormed && isValidCodePoint ? character : ReplacementCharacter;
}

std::string_view TruncateToUtf16Length(std::string_view text, std::size_t maxUnits) {
  std::string_view rest = text;
  while (!rest.empty()) {
    std::string_view next = rest;
    std::size_t units = TakeCharacter(next) > 0xFFFF ? 2 : 1;
    if (units > maxUnits) {
      break;
    }
    maxUnits -= units;
    rest = next;
  }
  return text.substr(0, text.size() - rest.size());
}

std::int32_t HashOf(std::string_view text) {
  std::uint32_t hashes[] = {5381, 5381};
  std::size_t count = 0;
  auto add = [&](std::uint32_t unit) {
    std::uint32_t& hash = hashes[count++ % 2];
    hash = hash * 33 ^ unit;
  };
  while (!text.empty()) {
    char32_t character = TakeCharacter(text);
    if (character > 0xFFFF) {
      add(0xD7C0 + (character >> 10));
      character = 0xDC00 + (character & 0x3FF);
    }
    add(character);
  }
  return static_cast<std::int32_t>(hashes[0] + hashes[1] * 1566083941);
}

}  // namespace core
