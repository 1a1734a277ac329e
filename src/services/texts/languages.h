#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace client {

/// The code of a language, as in "uk", by any of its names: a code of two or three letters, or its name in English or
/// in itself.
std::optional<std::string> FindLanguage(std::string_view name);

/// Of several languages the one that a speaker of `code` understands best. None if that is no one.
std::optional<std::string> FindNearest(std::string_view code, std::span<const std::string> candidates);

/// What stands before the tenths in a number.
std::string DecimalPointOf(const std::string& code);

enum class PluralCategory { One, Few, Many, Other };

/// Which form of a word goes with a number.
class Plurals {
 public:
  explicit Plurals(const std::string& language);
  ~Plurals();

  PluralCategory Choose(int number) const;

 private:
  struct Rules;

  std::unique_ptr<Rules> _rules;
};

}  // namespace client
