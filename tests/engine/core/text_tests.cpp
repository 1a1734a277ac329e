/*
 * Checks the text, Base64 and random helpers against fixed expectations. Most inputs sit at an
 * edge: malformed patterns, characters of several bytes, blank or empty text and empty ranges. The
 * random tests compare two generators with each other, so they hold for whatever numbers a seed
 * gives.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/core/base64.h"
#include "engine/core/random.h"
#include "engine/core/text.h"

namespace core {

TEST(Text, FormatsPlaceholders) {
  const std::string name = "Ann";
  // Arguments may be used repeatedly and in any order. 05.1f means five characters with one
  // decimal, filled up with zeros: 2.5 becomes 002.5.
  EXPECT_EQ(Format("{1} has {0} of {0:05.1f}, {2}", {2.5, name, true}), "Ann has 2.5 of 002.5, True");
  EXPECT_EQ(Format(R"({"key": 1})", {}), R"({"key": 1})");
  // An index out of range, an unclosed brace or a text format for a number must return the pattern
  // unchanged.
  for (const char* broken : {"{1}", "{", "{0:s}"}) {
    EXPECT_EQ(Format(broken, {1}), broken);
  }
}

TEST(Text, TruncatesByUtf16Length) {
  const struct {
    std::string_view text;
    std::string_view firstThree;
  } cases[] = {
      {"", ""},         {"abcd", "abc"},
      {"Жanna", "Жan"}, {"ab🂡c", "ab"},  // the card takes two UTF-16 units
      {"🂡abc", "🂡a"},   {"a\xF0\x9F", "a\xF0\x9F"},
  };
  // A character that crosses the limit is dropped whole: in "ab🂡c" the card would take units 3 and
  // 4, so "ab" remains.
  for (const auto& [text, firstThree] : cases) {
    EXPECT_EQ(TruncateToUtf16Length(text, 3), firstThree) << text;
  }
}

TEST(Text, EncodesTrimsAndCompares) {
  EXPECT_EQ(PercentEncode("a b&page=9/~é"), "a%20b%26page%3D9%2F~%C3%A9");
  EXPECT_EQ(Trim(" \r\n two words\t"), "two words");
  const std::string_view blank = " \n";
  EXPECT_EQ(Trim(blank), "");
  // The empty result must still point into the input, at its end.
  EXPECT_EQ(Trim(blank).data(), blank.data() + blank.size());
  EXPECT_TRUE(EqualsIgnoringCase("PlayerID", "playerId"));
  EXPECT_FALSE(EqualsIgnoringCase("player", "playerId"));
  EXPECT_EQ(HashOf(""), 371857150);
}

TEST(Random, TheSameSeedProducesTheSameNumbers) {
  Random one(7);
  Random other(7);
  std::set<int> integers;
  for (int i = 0; i < 200; ++i) {
    int integer = one.Integer(-1, 3);
    EXPECT_EQ(integer, other.Integer(-1, 3));
    integers.insert(integer);
    float number = one.Number(1, 5);
    EXPECT_EQ(number, other.Number(1, 5));
    EXPECT_TRUE(number >= 1 && number <= 5);
  }
  // The upper bound is excluded, so 3 never appears. 200 draws make it practically certain that
  // the other four do.
  EXPECT_EQ(integers, (std::set<int>{-1, 0, 1, 2}));
  EXPECT_EQ(one.Integer(2, 2), 2);
  EXPECT_NE(Random().Integer(0, 1 << 30), Random().Integer(0, 1 << 30));
}

TEST(Random, IdsAreUnique) {
  std::string id = NewId();
  EXPECT_EQ(id.size(), 36u);
  // In a UUID, index 14 holds the version: 8 digits, a hyphen, 4 digits and another hyphen precede
  // it.
  EXPECT_EQ(id[14], '4');
  EXPECT_NE(id, NewId());
}

TEST(Text, ReadsBase64InBothAlphabets) {
  EXPECT_EQ(FromBase64("eyJpZCI6MX0="), R"({"id":1})");
  EXPECT_EQ(FromBase64("_-8"), FromBase64("/+8="));
  // Decoding stops at the first character that belongs to neither alphabet, and keeps what it has
  // read.
  EXPECT_EQ(FromBase64("ZmFsc2U?c2U="), "false");
  EXPECT_EQ(FromBase64(""), "");
}

TEST(Text, WritesBase64) {
  for (auto [bytes, text] : {std::pair("", ""), {"a", "YQ=="}, {"ab", "YWI="}, {"ab\xFF", "YWL/"}}) {
    EXPECT_EQ(ToBase64(bytes), text);
  }
}

}  // namespace core
