#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>

namespace core {

/// An argument of Format: a number, a string or a boolean. Booleans are written as True or False. Strings are not
/// copied, so they must outlive the argument.
class Argument {
 public:
  Argument(bool value) : _value(value ? "True" : "False") {}
  Argument(std::integral auto value) : _value(static_cast<std::int64_t>(value)) {}
  Argument(std::floating_point auto value) : _value(static_cast<double>(value)) {}
  Argument(const std::convertible_to<std::string_view> auto& text) : _value(std::string_view(text)) {}

  const auto& Value() const { return _value; }

 private:
  std::variant<std::int64_t, double, std::string_view> _value;
};

/// Replaces {0}, {1} and so on with the arguments. {0:.2f} writes a number with two decimals. Returns the text
/// unchanged if there are no arguments or the placeholders are invalid.
std::string Format(std::string_view text, std::initializer_list<Argument> arguments);

// These functions only ignore the case of ASCII letters. All other characters stay unchanged and must match exactly.
std::string ToLowerCase(std::string_view text);
bool EqualsIgnoringCase(std::string_view one, std::string_view other);

/// Removes whitespace at both ends. Returns a view into `text` even if nothing is left, so that callers can compute how
/// much was removed.
std::string_view Trim(std::string_view text);

/// Encodes everything except letters, digits and "-._~", so that the result can be used in any part of a URL.
std::string PercentEncode(std::string_view text);

/// Returned by TakeCharacter for invalid UTF-8.
inline constexpr char32_t ReplacementCharacter = 0xFFFD;

/// Removes the first character from UTF-8 text and returns it. The text must not be empty.
char32_t TakeCharacter(std::string_view& text);

/// Calls `visit` with each UTF-16 code unit of a character. Characters above 0xFFFF have two.
template <class F>
void ForEachUtf16Unit(char32_t character, F visit) {
  if (character > 0xFFFF) {
    char32_t highSurrogate = 0xD800 + ((character - 0x10000) >> 10);
    char32_t lowSurrogate = 0xDC00 + (character & 0x3FF);
    visit(highSurrogate);
    visit(lowSurrogate);
  } else {
    visit(character);
  }
}

/// Truncates UTF-8 text to at most `maxUnits` UTF-16 code units, the unit in which servers measure length.
std::string_view TruncateToUtf16Length(std::string_view text, std::size_t maxUnits);

/// Returns a hash that is the same in every run and on every platform, so it can be stored in files.
std::int32_t HashOf(std::string_view text);

}  // namespace core
