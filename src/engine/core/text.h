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

}  // namespace core
