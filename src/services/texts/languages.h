#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace client {

/// Finds a language by its two- or three-letter code, or by its name in English or in the language itself. Returns its
/// code, such as "uk".
std::optional<std::string> FindLanguage(std::string_view name);

/// Returns `code` itself if it is one of the candidates, or else a related language, such as Spanish for Portuguese.
/// Returns nullopt if there is none.
std::optional<std::string> FindClosestLanguage(std::string_view code, std::span<const std::string> candidates);

std::string DecimalPointOf(const std::string& code);

enum class PluralCategory { One, Few, Many, Other };

/// Selects the plural form that a language uses for a number.
class PluralRules {
 public:
  explicit PluralRules(const std::string& language);
  ~PluralRules();

  PluralCategory Select(int number) const;

 private:
  struct IcuRules;

  std::unique_ptr<IcuRules> _icu;
};

}  // namespace client
