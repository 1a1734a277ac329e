#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>

namespace core {

/// What comes to stand for a placeholder: a number, a text or a truth, which is written as True or False. It refers to
/// a text and does not keep it.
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

/// Puts arguments in the places of {0}, {1} and so on. {0:.2f} gives a number two decimals. Without arguments a text
/// may hold any braces; one whose placeholders do not fit stays as it is.
std::string Format(std::string_view text, std::initializer_list<Argument> arguments);

/// In these two, only the letters from A to Z have two cases.
std::string LowerCase(std::string_view text);
bool EqualsIgnoringCase(std::string_view one, std::string_view other);

/// Without the white space around it.
std::string_view Trimmed(std::string_view text);

/// As it may stand in a URL, whatever it holds.
std::string PercentEncoded(std::string_view text);

/// Stands for what is no character.
inline constexpr char32_t BrokenCharacter = 0xFFFD;

/// Takes the first character from a text that is not empty.
char32_t TakeCharacter(std::string_view& text);

/// The beginning of a text, with `length` units of UTF-16 at most, in which servers count characters.
std::string_view BeginningInUtf16(std::string_view text, std::size_t length);

/// Depends on nothing but the text, so it may be kept in files.
std::int32_t HashOf(std::string_view text);

}  // namespace core
