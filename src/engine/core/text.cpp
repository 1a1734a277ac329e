/*
 * Formats, compares, trims, encodes, truncates and hashes text. TakeCharacter is the shared UTF-8
 * decoder: it shortens the caller's view, and TruncateToUtf16Length and HashOf call it repeatedly
 * to walk through a text. It removes at least one byte even from invalid input, so these loops
 * always end.
 */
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

bool IsContinuationByte(char c) { return (c & 0xC0) == 0x80; }

/// Returns false for surrogates, and for characters that were encoded with more bytes than necessary.
bool IsValidCharacter(char32_t character, std::size_t continuationBytes) {
  constexpr char32_t MinCharacters[] = {0x80, 0x800, 0x10000};  // with 1, 2 and 3 continuation bytes
  bool isSurrogate = character >= 0xD800 && character <= 0xDFFF;
  // The first check must stay first, because it protects the array index: the lead byte 0xFF
  // counts as 7 continuation bytes. The index can't be negative, since TakeCharacter only passes
  // counts from 1.
  return continuationBytes <= 3 && character >= MinCharacters[continuationBytes - 1] && character <= 0x10FFFF &&
         !isSurrogate;
}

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
    // Reached, for example, if the text contains {2} but there is only one argument. The caller
    // gets the raw text instead of an exception.
    return std::string(text);
  }
}

std::string ToLowerCase(std::string_view text) {
  std::string lower(text);
  std::ranges::transform(lower, lower.begin(), ToLower);
  return lower;
}

bool EqualsIgnoringCase(std::string_view one, std::string_view other) {
  // Comparing sizes first is valid because ToLower maps each byte to exactly one byte.
  return one.size() == other.size() && std::ranges::equal(one, other, {}, ToLower, ToLower);
}

std::string_view Trim(std::string_view text) {
  std::size_t begin = text.find_first_not_of(Whitespace);
  if (begin == std::string_view::npos) {
    // An empty view at the end of `text`, so its distance from the start counts all the whitespace
    // as removed.
    return text.substr(text.size());
  }
  std::size_t end = text.find_last_not_of(Whitespace) + 1;
  return text.substr(begin, end - begin);
}

std::string PercentEncode(std::string_view text) {
  std::string encoded;
  for (char c : text) {
    if (Unreserved.find(c) != std::string_view::npos) {
      encoded += c;
    } else {
      // Without the cast, a byte above 0x7F could be formatted as a negative number, because char
      // may be signed. The two bytes of U+00E9 become %C3%A9.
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
  if (leadByte < 0xC0) {  // a stray continuation byte
    return ReplacementCharacter;
  }
  std::size_t continuationBytes = std::countl_one(leadByte) - 1;
  // Keeps the payload bits of the lead byte. For E2 82 AC, three leading ones mean 2 continuation
  // bytes, the mask is 0x0F and the payload 2. The loop then makes it 0x82 and finally 0x20AC.
  char32_t character = leadByte & (0x3F >> continuationBytes);
  for (std::size_t i = 0; i < continuationBytes; ++i) {
    // The byte that interrupts a sequence is not removed, so it is decoded next: C3 followed by
    // 'A' gives a replacement character and then 'A'.
    if (text.empty() || !IsContinuationByte(text[0])) {
      return ReplacementCharacter;
    }
    character = character << 6 | (text[0] & 0x3F);
    text.remove_prefix(1);
  }
  return IsValidCharacter(character, continuationBytes) ? character : ReplacementCharacter;
}

std::string_view TruncateToUtf16Length(std::string_view text, std::size_t maxUnits) {
  std::string_view rest = text;
  while (!rest.empty()) {
    std::string_view restAfterCharacter = rest;
    // Decodes from a copy, so that `rest` still starts with the character if it doesn't fit. For
    // 'a' and U+1F600 with `maxUnits` 2, one unit is left after 'a', but two are needed, so only
    // 'a' is returned.
    std::size_t units = TakeCharacter(restAfterCharacter) > 0xFFFF ? 2 : 1;
    if (units > maxUnits) {
      break;
    }
    maxUnits -= units;
    rest = restAfterCharacter;
  }
  return text.substr(0, text.size() - rest.size());
}

std::int32_t HashOf(std::string_view text) {
  constexpr std::uint32_t InitialHash = 5381, SecondHashFactor = 1566083941;
  std::uint32_t hashes[] = {InitialHash, InitialHash};  // DJB2, of the UTF-16 code units at even and odd positions
  std::size_t unitCount = 0;
  auto addUnit = [&](std::uint32_t unit) {
    std::uint32_t& hash = hashes[unitCount % 2];
    // Relies on unsigned wraparound, and multiplies before the XOR: for a first unit of 97, 5381 *
    // 33 = 177573, and the XOR gives 177604.
    hash = hash * 33 ^ unit;
    ++unitCount;
  };
  while (!text.empty()) {
    ForEachUtf16Unit(TakeCharacter(text), addUnit);
  }
  return static_cast<std::int32_t>(hashes[0] + hashes[1] * SecondHashFactor);
}

}  // namespace core
