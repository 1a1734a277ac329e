/*
 * Pins down the exact texts that the helpers make from numbers, prices, tags and templates,
 * including input at the limits, and the colour group that a table gets for its bet. The cases are
 * mostly pairs of input and expected text, so a new rule usually needs just another pair.
 */
#include <gtest/gtest.h>

#include "data/configs.h"
#include "util/table_colors_helper.h"
#include "util/text_helper.h"

namespace client {

namespace {

TEST(TextHelper, ShortensNumbersWithoutRounding) {
  // Digits are cut off, so 9999 gives 9.99K and never 10K. Up to two decimals remain, but only one
  // after three leading digits, and zeros at the end are dropped. INT64_MIN is included because
  // its positive counterpart doesn't fit in the same type.
  const std::pair<std::int64_t, const char*> cases[] = {
      {999, "999"},         {-99, "-99"},       {1000, "1K"},         {1234, "1.23K"},
      {-1234, "-1.23K"},    {9999, "9.99K"},    {12345, "12.34K"},    {123456, "123.4K"},
      {1999999, "1.99M"},   {1050000, "1.05M"}, {2500000000, "2.5B"}, {1000000000000000000, "1П"},
      {INT64_MIN, "-9.22П"}};
  for (const auto& [number, text] : cases) {
    EXPECT_EQ(ToShortString(number), text);
  }
  EXPECT_EQ(ToShortString(1'000'000, 12), "1 000 000");
  EXPECT_EQ(ToShortCurrencyString(1500), "<sprite name=resource_chips> 1.5K");
  // Money is rounded, unlike the numbers above, and the unit is chosen before that, so this
  // doesn't become 1M.
  EXPECT_EQ(ToShortMoneyString(999999), "1000K");
  EXPECT_EQ(ToShortMoneyString(2e6f), "2M");
  EXPECT_EQ(ToLongMoneyString(-1234567), "(1,234,567)");
}

TEST(TextHelper, MakesTagsForLabels) {
  const draw::Colour gold = draw::Rgb(0xFFC84A);
  EXPECT_EQ(GetTimerSprite(), "<sprite name=time_timer>");
  EXPECT_EQ(GetGamePointsSprite(true), "<sprite name=\"points_game\" tint>");
  EXPECT_EQ(GetResourceSprite(false, gold, data::Currency::Tickets), "<sprite name=\"resource_mark\" color=#FFC84A>");
  EXPECT_EQ(GetColoredString("Ann", gold), "<color=#FFC84A>Ann</color>");
}

TEST(TextHelper, HandlesUnicodeCharacters) {
  // The first letter takes two bytes in UTF-8, so changing a single byte would not be enough.
  EXPECT_EQ(Capitalize("éclair"), "Éclair");
  EXPECT_EQ(Capitalize(""), "");
  // Parts are measured in characters, not bytes, and the last one may be shorter.
  EXPECT_EQ(SplitInParts("карты", 2), (std::vector<std::string>{"ка", "рт", "ы"}));
  EXPECT_EQ(SplitInParts("🎁🎁", 1), (std::vector<std::string>{"🎁🎁"}));
}

TEST(TextHelper, FillsTemplatesInOnePass) {
  // The first argument looks like a placeholder itself, and must not be filled in again.
  const std::string arguments[] = {"{1}", "5"};
  // Names take arguments in the order of their first appearance, so the second {name} reuses
  // argument 0. Double braces become single ones. Whatever has no argument or isn't a plain name
  // or number stays as it is, even an index too large for 32 bits.
  const std::pair<const char*, const char*> cases[] = {{"{name} has {count}, {name}!", "{1} has 5, {1}!"},
                                                       {"{0}{1}{2}", "{1}5{2}"},
                                                       {"{{0}}", "{0}"},
                                                       {"{0:N0} { 0} {", "{0:N0} { 0} {"},
                                                       {"}", "}"},
                                                       {"{99999999999}", "{99999999999}"},
                                                       {"{}", "{}"}};
  for (const auto& [text, filled] : cases) {
    EXPECT_EQ(FillPlaceholdersInOrder(text, arguments), filled);
  }
}

TEST(TextHelper, UsesTheLastOfSeveralValuesWithTheSameName) {
  EXPECT_EQ(FillPlaceholders("{name} {other}", {{"name", "first"}, {"name", "last"}}), "last {other}");
}

TEST(TextHelper, WritesPrices) {
  // Prices are given in hundredths, and zeros at the end are dropped.
  EXPECT_EQ(GetPriceString(19900, "RUB"), "199 RUB");
  EXPECT_EQ(GetPriceString(1050, "RUB"), "10.5 RUB");
  EXPECT_EQ(GetPriceString({}, "RUB"), "??? RUB");
  // 9900 is what remains after 30% off, so the old price is 9900 / 0.7 = 14142.86, given as 14143.
  // A discount of 100% has no old price, as it would divide by zero.
  EXPECT_EQ(GetOldPrice(9900, 30), 14143);
  EXPECT_EQ(GetOldPrice(9900, 100), std::nullopt);
  EXPECT_EQ(ToRoman(14), "XIV");
  EXPECT_EQ(ToRoman(21), "21");
}

TEST(TableColors, FollowTheLobbyOrTheBet) {
  data::LobbyConfig config{.Bets = {{200'000, "violet"}}};
  EXPECT_EQ(GetTableColorGroup(&config, 200'000), "violet");
  // The lobby doesn't list this bet, so it gets a group in another way instead of failing.
  EXPECT_EQ(GetTableColorGroup(&config, 100'000), "gold");
  EXPECT_EQ(GetTableColorGroup(nullptr, 5000), "red");
  EXPECT_EQ(GetTableColorGroup(nullptr, -1), "green");
}

}  // namespace

}  // namespace client
