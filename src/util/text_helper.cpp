/*
 * Builds the texts that the player sees: numbers, money, prices, dates, rich text tags and
 * filled-in translations. The number functions work in layers: ToSeparatedString groups the
 * digits, ToShortString falls back to a suffix if that is too long, and the currency functions put
 * a sprite in front. Both placeholder functions walk through the text once, cutting off what they
 * have handled and appending to a result. Nothing here keeps state between calls.
 */
#include "text_helper.h"

#include <fmt/format.h>
#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <array>
#include <cctype>
#include <cmath>
#include <ranges>
#include <vector>

#include "client.h"
#include "engine/core/text.h"

namespace client {

namespace {

// The index is the number of groups of three digits that were cut off, so the order matters.
constexpr std::array<const char*, 6> MagnitudeSuffixes = {"", "K", "M", "B", "T", "Q"};
constexpr const char* OverflowSuffix = "П";  // a Cyrillic letter, in every language

// A new currency needs a case here, otherwise its texts throw.
constexpr const char* SpriteOf(data::Currency currency) {
  switch (currency) {
    case data::Currency::Chips:
      return "resource_chips";
    case data::Currency::LeaguePoints:
      return "resource_rating";
    case data::Currency::Tickets:
      return "resource_mark";
  }
  throw std::out_of_range("currency");
}

/// Joins the digits before and after the decimal point, as in "12.3". Omits trailing zeros.
std::string ToDecimal(const std::string& integer, std::string decimals) {
  // "50" becomes "5". If there are only zeros, or no digits at all, the search returns npos, and
  // adding 1 wraps it to 0, so that everything is erased.
  decimals.erase(decimals.find_last_not_of('0') + 1);
  return decimals.empty() ? integer : integer + '.' + decimals;
}

// The cast is needed because bytes of non-ASCII characters can be negative as char, for which the
// C functions are undefined.
bool IsDigit(char c) { return std::isdigit(static_cast<unsigned char>(c)); }
bool IsWordCharacter(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

/// Returns the number or name of the placeholder at the beginning of `text`, or an empty string if there is none.
std::string_view ParsePlaceholder(std::string_view text) {
  if (!text.starts_with('{')) {
    return "";
  }
  std::size_t end = text.find('}');
  if (end == std::string_view::npos) {
    return "";
  }
  std::string_view name = text.substr(1, end - 1);
  // Also true for "{}", but the name returned is then empty, which means that there is no
  // placeholder.
  bool isNumber = std::ranges::all_of(name, IsDigit);
  bool isName = !name.empty() && !IsDigit(name[0]) && std::ranges::all_of(name, IsWordCharacter);
  return isNumber || isName ? name : "";
}

constexpr std::size_t BracesLength = std::string_view("{}").size();

// The order of the checks keeps both substr calls within the text: each one runs only after the
// part before it has matched.
bool StartsWithPlaceholder(std::string_view text, std::string_view name) {
  return text.starts_with('{') && text.substr(1).starts_with(name) && text.substr(1 + name.size()).starts_with('}');
}

/// Returns the index of the argument that replaces the placeholder {name}: the number itself, or the name's index in
/// `knownNames`. Adds new names to `knownNames`.
std::size_t GetOrAssignArgumentIndex(std::string_view name, std::vector<std::string_view>& knownNames) {
  // `name` must not be empty. ParsePlaceholder guarantees that a name starting with a digit
  // consists of digits only.
  bool isNumber = IsDigit(name[0]);
  if (isNumber) {
    constexpr std::size_t MaxDigits = 4;  // prevents an overflow
    return std::stoul(std::string(name.substr(0, MaxDigits)));
  }
  auto found = std::ranges::find(knownNames, name);
  // Calculated before push_back, which may invalidate `found`. For a new name this is the old
  // size, and so the index it is about to get.
  std::size_t index = found - knownNames.begin();
  if (found == knownNames.end()) {
    knownNames.push_back(name);
  }
  return index;
}

/// Returns the name and value for the placeholder at the beginning of `text`, or null if there is none. If a name
/// occurs twice, the last value counts.
const NamedTexts::value_type* FindLeadingPlaceholder(std::string_view text, const NamedTexts& values) {
  // Searching backwards makes the last of several equal names win. The returned pointer refers to
  // an element of `values`.
  auto reversedValues = values | std::views::reverse;
  auto found = std::ranges::find_if(reversedValues,
                                    [text](const auto& value) { return StartsWithPlaceholder(text, value.first); });
  return found == reversedValues.end() ? nullptr : &*found;
}

}  // namespace

std::string ToSeparatedString(std::int64_t number, std::string_view separator) {
  std::string digits = std::to_string(number);
  std::string text;
  // Keeps a separator from following the minus sign: with a comma, -123456 becomes "-123,456", not
  // "-,123,456".
  std::size_t firstDigit = digits[0] == '-' ? 1 : 0;
  for (std::size_t i = 0; i < digits.size(); ++i) {
    std::size_t remainingDigits = digits.size() - i;
    if (i > firstDigit && remainingDigits % 3 == 0) {
      text += separator;
    }
    text += digits[i];
  }
  return text;
}

std::string ToShortString(std::int64_t number, std::size_t maxFullLength, int maxDecimals) {
  std::string text = ToSeparatedString(number);
  // The length is in bytes and includes the sign and the separators.
  if (text.size() <= maxFullLength) {
    return text;
  }
  std::string digits = std::to_string(number);
  std::string sign = digits[0] == '-' ? "-" : "";
  // Removing the sign from the text, instead of negating the number, also works for the smallest
  // 64-bit value.
  digits.erase(0, sign.size());
  // For example, 1234567 has 7 digits, so the magnitude is 2 and one digit remains before the
  // point. With two decimals, this gives "1.23M". Further digits are cut off, not rounded.
  std::size_t magnitude = (digits.size() - 1) / 3;  // 1 for thousands, 2 for millions
  std::size_t integerDigits = digits.size() - 3 * magnitude;
  constexpr int DecimalsAfterThreeDigits = 1;  // as in "123.4K", whatever `maxDecimals` is
  auto decimalCount = static_cast<std::size_t>(integerDigits == 3 ? DecimalsAfterThreeDigits : maxDecimals);
  std::string decimal = ToDecimal(digits.substr(0, integerDigits), digits.substr(integerDigits, decimalCount));
  // Only numbers with 19 digits, the most that 64 bits can hold, reach magnitude 6 and get the
  // overflow suffix.
  return sign + decimal + (magnitude < MagnitudeSuffixes.size() ? MagnitudeSuffixes[magnitude] : OverflowSuffix);
}

std::string ToShortMoneyString(float money) {
  constexpr std::size_t MaxMagnitude = 3;  // billions
  std::size_t magnitude = 0;
  // Larger amounts stay in billions, so 2.5 trillion becomes "2500B".
  while (std::abs(money) >= 1000 && magnitude < MaxMagnitude) {
    money /= 1000;
    ++magnitude;
  }
  std::string text = fmt::format("{:.1f}", money);
  if (text.ends_with(".0")) {
    text.resize(text.size() - 2);
  }
  return text + MagnitudeSuffixes[magnitude];
}

std::string ToLongMoneyString(int money) {
  // Widened first, because the absolute value of the smallest int does not fit in an int.
  std::string text = ToSeparatedString(std::abs(std::int64_t(money)), ",");
  // Negative amounts get parentheses instead of a sign: -1234 becomes "(1,234)".
  return money < 0 ? '(' + text + ')' : text;
}

std::string GetCurrencyString(std::string_view amount, data::Currency currency) {
  return GetResourceSprite(false, {}, currency) + ' ' + std::string(amount);
}

std::string ToCurrencyString(std::int64_t amount, data::Currency currency, std::string_view separator) {
  return GetCurrencyString(ToSeparatedString(amount, separator), currency);
}

std::string ToSeparatedCurrencyString(std::int64_t amount, data::Currency currency) {
  return ToCurrencyString(amount, currency, " ");
}

std::string ToShortCurrencyString(std::int64_t amount, std::size_t maxFullLength, data::Currency currency) {
  return GetCurrencyString(ToShortString(amount, maxFullLength), currency);
}

// `tint` takes precedence over `colour`. A default-constructed colour counts as none, so the tag
// then has no colour attribute.
std::string GetSpriteTag(std::string_view name, bool tint, draw::Colour colour) {
  // The quotes around some names make no difference, because no name contains a space.
  if (tint) {
    return fmt::format("<sprite name=\"{}\" tint>", name);
  }
  if (colour != draw::Colour()) {
    return fmt::format("<sprite name=\"{}\" color={}>", name, ToHex(colour));
  }
  return fmt::format("<sprite name={}>", name);
}

std::string GetResourceSprite(bool tint, draw::Colour colour, data::Currency currency) {
  return GetSpriteTag(SpriteOf(currency), tint, colour);
}

std::string GetTimerSprite(bool tint, draw::Colour colour) { return GetSpriteTag("time_timer", tint, colour); }

std::string GetGamePointsSprite(bool tint, draw::Colour colour) { return GetSpriteTag("points_game", tint, colour); }

std::string ToHex(draw::Colour colour) {
  // Clamping keeps each channel at two hex digits. For example, 0.5 becomes 127.5, is rounded to
  // 128 and printed as 80.
  auto channel = [](float value) { return static_cast<int>(std::lround(std::clamp(value, 0.0f, 1.0f) * 255)); };
  return fmt::format("#{:02X}{:02X}{:02X}", channel(colour.r), channel(colour.g), channel(colour.b));
}

std::string GetColoredString(std::string_view text, draw::Colour colour) {
  return GetColoredString(text, ToHex(colour));
}

std::string GetColoredString(std::string_view text, std::string_view hex) {
  return fmt::format("<color={}>{}</color>", hex, text);
}

std::string GetPriceString(std::optional<std::int64_t> cents, std::string_view currency) {
  if (!cents) {
    return fmt::format("??? {}", currency);
  }
  // The padding keeps the zero in 1205 cents, which become "12.05". ToDecimal then shortens 1250
  // to "12.5" and 1200 to "12".
  std::string amount = ToDecimal(std::to_string(*cents / 100), fmt::format("{:02}", *cents % 100));
  return fmt::format("{} {}", amount, currency);
}

std::optional<std::int64_t> GetOldPrice(std::int64_t cents, int discountPercent) {
  std::int64_t remainingPercent = 100 - discountPercent;
  // With a discount of 100 percent or more, no old price can be calculated, and the division below
  // would be by zero or a negative number.
  if (remainingPercent <= 0) {
    return {};
  }
  // For example, 1000 cents after a 30 percent discount give 100035 / 70 = 1429. Adding half the
  // divisor rounds to the nearest cent.
  return (cents * 100 + remainingPercent / 2) / remainingPercent;  // rounded
}

// Names and numbers refer to the same arguments: with "x" and "y", the text "{b} {a} {b} {0}"
// becomes "x y x x".
std::string FillPlaceholdersInOrder(std::string_view text, std::span<const std::string> arguments) {
  std::string result;
  std::vector<std::string_view> knownNames;
  while (!text.empty()) {
    // Must come before the search for a placeholder, so that "{{0}}" becomes a literal "{0}" and
    // the inner part is not filled in.
    if (text.starts_with("{{") || text.starts_with("}}")) {
      result += text[0];
      text.remove_prefix(2);
      continue;
    }
    std::string_view name = ParsePlaceholder(text);
    if (name.empty()) {
      result += text[0];
      text.remove_prefix(1);
      continue;
    }
    // The arguments have no names, so the first name in the text gets the first one, and so on. Translations must keep
    // this order.
    std::size_t index = GetOrAssignArgumentIndex(name, knownNames);
    std::string_view placeholder = text.substr(0, name.size() + BracesLength);
    // A placeholder without an argument stays visible in the text. Arguments go straight to the
    // result, so braces inside them are not interpreted.
    result += index < arguments.size() ? std::string_view(arguments[index]) : placeholder;
    text.remove_prefix(placeholder.size());
  }
  return result;
}

// Replaces only the names in `values` and leaves other placeholders alone. Doubled braces have no
// special meaning here: "{{name}}" keeps its outer pair around the value.
std::string FillPlaceholders(std::string_view text, const NamedTexts& values) {
  std::string result;
  while (!text.empty()) {
    if (const auto* placeholder = FindLeadingPlaceholder(text, values)) {
      const auto& [name, value] = *placeholder;
      result += value;
      text.remove_prefix(name.size() + BracesLength);
    } else {
      // Copying byte by byte keeps longer characters whole, because UTF-8 never uses the byte of a
      // brace inside them.
      result += text[0];
      text.remove_prefix(1);
    }
  }
  return result;
}

namespace {

std::string FormatDate(std::time_t time, std::tm* (*convert)(const std::time_t*, std::tm*), const char* format) {
  std::tm parts{};
  convert(&time, &parts);
  char text[64];
  // strftime returns 0 if the text does not fit in the buffer, which gives an empty string.
  return {text, std::strftime(text, sizeof text, format, &parts)};
}

}  // namespace

std::string FormatLocalDate(std::int64_t timestamp, const char* format) {
  return FormatDate(timestamp, localtime_r, format);
}

std::string FormatUtcDate(std::int64_t timestamp, const char* format) {
  return FormatDate(timestamp, gmtime_r, format);
}

std::string Capitalize(std::string_view text) {
  if (text.empty()) {
    return "";
  }
  char firstLetter[U8_MAX_LENGTH];
  int size = 0;
  std::string_view rest = text;
  // Takes the first character off `rest`, which is appended later. The capital may need a
  // different number of bytes, hence the separate buffer. u_toupper maps one character to one, so
  // "ß" stays as it is.
  UChar32 letter = u_toupper(static_cast<UChar32>(TakeCharacter(rest)));
  U8_APPEND_UNSAFE(firstLetter, size, letter);
  return std::string(firstLetter, static_cast<std::size_t>(size)).append(rest);
}

std::vector<std::string> SplitInParts(std::string_view text, std::size_t length) {
  std::vector<std::string> parts;
  while (!text.empty()) {
    std::string_view part = TruncateToUtf16Length(text, length);
    bool isFirstCharacterTooLong = part.empty();  // only possible if `length` is below 2, which makes little sense
    if (isFirstCharacterTooLong) {
      // Without this, an empty part would remove nothing from the text and the loop would never
      // end.
      part = text;  // end the loop
    }
    parts.emplace_back(part);
    text.remove_prefix(part.size());
  }
  return parts;
}

std::string ToRoman(int tier) {
  constexpr const char* Numerals[] = {"",   "I",   "II",   "III", "IV", "V",   "VI",   "VII",   "VIII", "IX", "X",
                                      "XI", "XII", "XIII", "XIV", "XV", "XVI", "XVII", "XVIII", "XIX",  "XX"};
  // Zero gives an empty text, and tiers outside the table are written as plain numbers, such as
  // "21".
  return tier >= 0 && tier < static_cast<int>(std::size(Numerals)) ? Numerals[tier] : std::to_string(tier);
}

}  // namespace client
