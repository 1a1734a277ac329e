#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "data/resources.h"
#include "engine/draw/text.h"

namespace client {

/// Formats a number like "1 234 567".
std::string ToSeparatedString(std::int64_t number, std::string_view separator = " ");

/// Returns the full number if it fits into `maxFullLength` characters. Otherwise, returns an abbreviation like
/// "12.34K", which may be longer. The last decimal is not rounded. After three digits, as in "123.4K", there is at most
/// one decimal, whatever `maxDecimals` is.
std::string ToShortString(std::int64_t number, std::size_t maxFullLength = 4, int maxDecimals = 2);

/// Formats an amount like "1.5K", rounded to one decimal.
std::string ToShortMoneyString(float money);

/// Formats an amount like "1,500", or "(1,500)" if it is negative.
std::string ToLongMoneyString(int money);

// These functions format an amount with the icon of its currency, for labels that support rich text.
std::string GetCurrencyString(std::string_view amount, data::Currency currency);
std::string ToCurrencyString(std::int64_t amount, data::Currency currency, std::string_view separator = ",");
std::string ToSeparatedCurrencyString(std::int64_t amount, data::Currency currency);
std::string ToShortCurrencyString(std::int64_t amount, std::size_t maxFullLength = 4,
                                  data::Currency currency = data::Currency::Chips);

// These functions return a rich-text tag that shows an icon. With `tint`, the icon takes the colour of the surrounding
// text. Otherwise, it takes `colour`, if set.
std::string GetSpriteTag(std::string_view name, bool tint = false, draw::Colour colour = {});
std::string GetResourceSprite(bool tint = false, draw::Colour colour = {},
                              data::Currency currency = data::Currency::Chips);
std::string GetTimerSprite(bool tint = false, draw::Colour colour = {});
std::string GetGamePointsSprite(bool tint = false, draw::Colour colour = {});

/// Formats a colour like "#FFC84A".
std::string ToHex(draw::Colour colour);
std::string GetColoredString(std::string_view text, draw::Colour colour);
std::string GetColoredString(std::string_view text, std::string_view hex);

/// Formats a price given in cents, for example "10.5 RUB". If the price is unknown, writes "???" instead of the number.
/// Pass the result to LocalizationService::LocalizeDecimalPoint before showing it to players.
std::string GetPriceString(std::optional<std::int64_t> cents, std::string_view currency);

/// Returns the original price of a discounted item, or std::nullopt if the discount is 100%. `cents` is the discounted
/// price.
std::optional<std::int64_t> GetOldPrice(std::int64_t cents, int discountPercent);

/// Replaces placeholders with arguments. {0} is the first argument, {1} the second. Named placeholders such as {count}
/// get the arguments in the order in which the names first appear, so translations must keep this order. Placeholders
/// without an argument stay unchanged.
std::string FillPlaceholdersInOrder(std::string_view text, std::span<const std::string> arguments);

/// The names of placeholders, and the text that replaces them.
using NamedTexts = std::vector<std::pair<std::string, std::string>>;

/// Replaces each placeholder, such as {count} or {0}, with the value of that name.
std::string FillPlaceholders(std::string_view text, const NamedTexts& values);

/// Escapes markup in text that players have written, so that labels show it literally.
using draw::EscapeMarkup;

// These functions format a time in seconds since 1970 with strftime, in the time zone of the device or in UTC.
std::string FormatLocalDate(std::int64_t timestamp, const char* format);
std::string FormatUtcDate(std::int64_t timestamp, const char* format);

/// Converts the first letter to upper case. Supports all alphabets.
std::string Capitalize(std::string_view text);

/// Splits text into parts of at most `length` UTF-16 code units, the unit in which servers measure length.
std::vector<std::string> SplitInParts(std::string_view text, std::size_t length);

/// Formats a tier as a Roman numeral, or as digits if it is above 20.
std::string ToRoman(int tier);

}  // namespace client
