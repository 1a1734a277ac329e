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

/// As in 1 234 567.
std::string ToSeparatedString(std::int64_t number, std::string_view separator = " ");

/// As long as it fits as it is, else as in 12.34K. It is cut off and never rounded up.
std::string ToShortString(std::int64_t number, std::size_t maxLength = 4, int zeroesAfterPoint = 2);

/// As in 1.5K, rounded.
std::string ToShortMoneyString(float money);

/// As in 1,500. What is below 0 stands in parentheses.
std::string ToLongMoneyString(int money);

// Amounts with the sign of their currency, for labels with rich text.
std::string GetCurrencyString(std::string_view amount, data::Currency currency);
std::string ToCurrencyString(std::int64_t amount, data::Currency currency, std::string_view separator = ",");
std::string ToSeparatedCurrencyString(std::int64_t amount, data::Currency currency);
std::string ToShortCurrencyString(std::int64_t amount, std::size_t maxLength = 4,
                                  data::Currency currency = data::Currency::Chips);

// Pictures in rich text, in their own colours, in that of the text or in another one.
std::string GetSpriteTag(std::string_view name, bool tint = false, draw::Colour colour = {});
std::string GetResourceSprite(bool tint = false, draw::Colour colour = {},
                              data::Currency currency = data::Currency::Chips);
std::string GetTimerSprite(bool tint = false, draw::Colour colour = {});
std::string GetGamePointsSprite(bool tint = false, draw::Colour colour = {});

/// As in #FFC84A.
std::string ToHex(draw::Colour colour);
std::string GetColoredString(std::string_view text, draw::Colour colour);
std::string GetColoredString(std::string_view text, std::string_view hex);

/// An amount of money in hundredths, or ??? if it is unknown. For players LocalizationService::Write is to have it.
std::string GetPriceString(std::optional<std::int64_t> hundredths, std::string_view currency);

/// What something has cost before the discount, in hundredths. None for a discount of all.
std::optional<std::int64_t> GetOldPrice(std::int64_t hundredths, int discountPercent);

/// Puts arguments in the places of {0}, {1} and, in the order in which they first appear, of names like {count}. What
/// has no argument stays as it is, whatever the template and the arguments hold.
std::string FillTemplate(std::string_view text, std::span<const std::string> arguments);

/// Puts texts in the places of their names, as in {count}. What is named 0 comes in the place of {0}.
using NamedTexts = std::vector<std::pair<std::string, std::string>>;
std::string FillNamed(std::string_view text, const NamedTexts& values);

/// Lets a label, rich or not, show what somebody has typed as it is, whatever tags are in it.
using draw::Literal;

// A time in seconds since 1970, as strftime has it: in the zone of the device, or that of all.
std::string ToLocalDate(std::int64_t seconds, const char* format);
std::string ToUtcDate(std::int64_t seconds, const char* format);

/// With a capital letter in front, in any language.
std::string Capitalize(std::string_view text);

/// Pieces of this length, counted as servers do. The last one may be shorter.
std::vector<std::string> SplitInParts(std::string_view text, std::size_t length);

/// Up to twenty, then in digits.
std::string ToRoman(int tier);

}  // namespace client
