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

/// Returns the whole number if it fits into `maxLength` characters, else a short form like "12.34K". Never rounds up.
std::string ToShortString(std::int64_t number, std::size_t maxLength = 4, int maxDecimals = 2);

/// Formats and rounds an amount like "1.5K".
std::string ToShortMoneyString(float money);

/// Formats an amount like "1,500", or "(1,500)" if it is negative.
std::string ToLongMoneyString(int money);

// Amounts with the icon of their currency, for labels with rich text.
std::string GetCurrencyString(std::string_view amount, data::Currency currency);
std::string ToCurrencyString(std::int64_t amount, data::Currency currency, std::string_view separator = ",");
std::string ToSeparatedCurrencyString(std::int64_t amount, data::Currency currency);
std::string ToShortCurrencyString(std::int64_t amount, std::size_t maxLength = 4,
                                  data::Currency currency = data::Currency::Chips);

// Tags that insert pictures into rich text. With `tint`, a picture takes the colour of the text, otherwise `colour`, if
// set.
std::string GetSpriteTag(std::string_view name, bool tint = false, draw::Colour colour = {});
std::string GetResourceSprite(bool tint = false, draw::Colour colour = {},
                              data::Currency currency = data::Currency::Chips);
std::string GetTimerSprite(bool tint = false, draw::Colour colour = {});
std::string GetGamePointsSprite(bool tint = false, draw::Colour colour = {});

/// Formats a colour like "#FFC84A".
std::string ToHex(draw::Colour colour);
std::string GetColoredString(std::string_view text, draw::Colour colour);
std::string GetColoredString(std::string_view text, std::string_view hex);

/// Formats a price given in cents, or as "???" if it is unknown. Pass the result to LocalizationService::Write to show
/// it to players.
std::string GetPriceString(std::optional<std::int64_t> cents, std::string_view currency);

/// Returns the price before the discount, in cents, or std::nullopt if the discount is 100%.
std::optional<std::int64_t> GetOldPrice(std::int64_t cents, int discountPercent);

/// Replaces {0}, {1} and named placeholders like {count} with arguments. Names take the arguments in the order in which
/// they first appear. A placeholder without an argument stays as it is.
std::string FillTemplate(std::string_view text, std::span<const std::string> arguments);

/// Replaces placeholders like {count} or {0} with the values of the same name.
using NamedTexts = std::vector<std::pair<std::string, std::string>>;
std::string FillPlaceholders(std::string_view text, const NamedTexts& values);

/// Escapes tags, so that labels show text from players literally.
using draw::EscapeMarkup;

// These functions format a time in seconds since 1970 with strftime, in the time zone of the device or in UTC.
std::string FormatLocalDate(std::int64_t timestamp, const char* format);
std::string FormatUtcDate(std::int64_t timestamp, const char* format);

/// Converts the first letter to upper case, in any language.
std::string Capitalize(std::string_view text);

/// Splits text into parts of at most `length` UTF-16 code units, the unit in which servers measure length.
std::vector<std::string> SplitInParts(std::string_view text, std::size_t length);

/// Returns a Roman numeral up to 20, or digits for higher tiers.
std::string ToRoman(int tier);

}  // namespace client
