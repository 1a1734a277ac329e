/*
 * Wraps ICU to recognize languages, pick a substitute for one that isn't offered, and supply
 * plural forms and decimal separators. FindLanguage turns user-facing names into codes, and the
 * other functions expect such codes.
 */
#include "languages.h"

#include <unicode/dcfmtsym.h>
#include <unicode/locid.h>
#include <unicode/plurrule.h>
#include <unicode/uloc.h>

#include <algorithm>

#include "client.h"
#include "engine/core/text.h"

namespace client {

namespace {

/// Groups of related languages. Someone who speaks one of them is likely to understand some of the others.
constexpr std::string_view Groups[] = {" ru uk be pl cs sk bg sr hr sl mk ", " es pt fr it ro ca ",
                                       " en de nl sv da no is ", " tr az kk ky uz tk ", " fi et hu "};

std::string ToLowerCaseWithoutSeparators(std::string_view name) {
  std::string text(Trim(name));
  // Makes spellings comparable: "Old-English" and "old_english" both become "oldenglish".
  std::erase_if(text, [](char c) { return c == '_' || c == '-' || c == ' '; });
  return ToLowerCase(text);
}

std::string FoldedDisplayName(const icu::Locale& language, const icu::Locale& displayLocale) {
  icu::UnicodeString name;
  std::string text;
  language.getDisplayLanguage(displayLocale, name).foldCase().toUTF8String(text);
  return text;
}

bool AreInSameGroup(std::string_view one, std::string_view other) {
  auto has = [](std::string_view group, std::string_view code) {
    // The spaces make a code match only as a whole, so each code in Groups, including the first
    // and last, needs a space on both sides.
    return group.find(" " + std::string(code) + " ") != std::string_view::npos;
  };
  return std::ranges::any_of(Groups, [&](std::string_view group) { return has(group, one) && has(group, other); });
}

}  // namespace

std::optional<std::string> FindLanguage(std::string_view name) {
  std::string normalizedName = ToLowerCaseWithoutSeparators(name);
  // Also rejects an empty name, so callers can pass an unset language and go on to their next
  // choice.
  if (normalizedName.size() < 2) {
    return {};
  }
  icu::Locale locale(normalizedName.c_str());
  bool isKnownCode = normalizedName.size() <= 3 && *locale.getISO3Language() != '\0';
  if (isKnownCode) {
    // ICU shortens three-letter codes where a two-letter one exists, so "ukr" returns "uk".
    return locale.getLanguage();
  }
  std::string foldedName;
  // Folding goes further than lower case, for example from "ß" to "ss", so both sides of the
  // comparison need it.
  icu::UnicodeString::fromUTF8(normalizedName).foldCase().toUTF8String(foldedName);
  for (const char* const* code = uloc_getISOLanguages(); *code; ++code) {
    icu::Locale language(*code);
    auto hasNameIn = [&](const icu::Locale& displayLocale) {
      return ToLowerCaseWithoutSeparators(FoldedDisplayName(language, displayLocale)) == foldedName;
    };
    // "German" matches the English name of "de", and "Deutsch" matches its own name.
    if (hasNameIn(icu::Locale::getEnglish()) || hasNameIn(language)) {
      return *code;
    }
  }
  return {};
}

std::optional<std::string> FindClosestLanguage(std::string_view code, std::span<const std::string> candidates) {
  auto found = std::ranges::find(candidates, code);
  if (found == candidates.end()) {
    // The order of the candidates decides, not how close the languages are: "uk" with "en", "pl",
    // "ru" gives "pl".
    found = std::ranges::find_if(candidates, [&](const std::string& other) { return AreInSameGroup(code, other); });
  }
  return found == candidates.end() ? std::nullopt : std::optional(*found);
}

std::string DecimalPointOf(const std::string& code) {
  UErrorCode error = U_ZERO_ERROR;
  icu::DecimalFormatSymbols symbols(icu::Locale(code.c_str()), error);
  std::string point;
  return symbols.getConstSymbol(icu::DecimalFormatSymbols::kDecimalSeparatorSymbol).toUTF8String(point);
}

struct PluralRules::IcuRules {
  std::unique_ptr<icu::PluralRules> rules;  // null if the language is unknown
};

PluralRules::PluralRules(const std::string& language) : _icu(std::make_unique<IcuRules>()) {
  UErrorCode error = U_ZERO_ERROR;
  _icu->rules.reset(icu::PluralRules::forLocale(icu::Locale(language.c_str()), error));
}

// Defined here because unique_ptr can only delete IcuRules where that type is complete.
PluralRules::~PluralRules() = default;

PluralCategory PluralRules::Select(int number) const {
  icu::UnicodeString category = _icu->rules ? _icu->rules->select(number) : icu::UnicodeString("other");
  if (category == "one") {
    return PluralCategory::One;
  }
  if (category == "few") {
    return PluralCategory::Few;
  }
  // ICU's "zero" and "two" also end up as Other. In Russian, 21 gives One, 3 gives Few and 5 gives
  // Many.
  return category == "many" ? PluralCategory::Many : PluralCategory::Other;
}

}  // namespace client
