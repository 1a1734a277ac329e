/*
 * Checks the helpers that pick, shuffle, rotate, print and search lists, and the Bezier functions
 * at points worked out by hand.
 */
#include <gtest/gtest.h>

#include "util/bezier_helper.h"
#include "util/collections.h"

namespace client {

namespace {

using Numbers = std::vector<int>;

TEST(Collections, PickRandomItemsAndShuffle) {
  const Numbers all{1, 2, 3, 4, 5};
  // A negative count gives nothing, and a count above the size gives the whole list once.
  for (const auto& [count, size] : std::vector<std::pair<int, std::size_t>>{{-1, 0}, {0, 0}, {3, 3}, {9, 5}}) {
    Numbers some = GetRandomItems(all, count);
    // The check with includes() needs sorted ranges.
    std::ranges::sort(some);
    EXPECT_EQ(some.size(), size);
    EXPECT_TRUE(std::ranges::includes(all, some));
  }
  EXPECT_TRUE(std::ranges::count(all, *GetRandomItem(all)));
  EXPECT_FALSE(GetRandomItem(Numbers()));
  EXPECT_EQ(Shuffle(all), Shuffle(all));
  EXPECT_TRUE(std::ranges::is_permutation(Shuffle(all), all));
}

TEST(Collections, RotateSearchAndPrint) {
  const std::vector<std::string> letters{"a", "b", "c"};
  // An amount of 1 leaves the list as it is and each further step moves it right by one, so 4
  // comes full circle.
  const std::pair<int, const char*> turns[] = {{1, "abc"}, {2, "cab"}, {3, "bca"}, {4, "abc"}};
  for (const auto& [amount, text] : turns) {
    EXPECT_EQ(ArrayToString(WrapAround(letters, amount), ""), text);
  }
  EXPECT_EQ(ArrayToString(Numbers{1, 2, 3}), "1, 2, 3, ");
  auto any = [](int) { return true; };
  EXPECT_EQ(FindMaxIndex({3, 7, 7, 2}, any), 1);
  // Without the sevens, 3 wins, and its index still refers to the full list.
  EXPECT_EQ(FindMaxIndex({3, 7, 7, 2}, [](int number) { return number < 7; }), 0);
  EXPECT_EQ(FindMinIndex({5, 2, 2}, any), 1);
  EXPECT_EQ(FindMinIndex({5, 2, 2}, [](int number) { return number > 5; }), -1);
}

TEST(Bezier, BeginsAndEndsAtItsPoints) {
  const Vector a{0, 0, 0};
  const Vector b{4, 8, 0};
  const Vector c{8, 0, 4};
  EXPECT_EQ(LineLerp(a, b, 1.5f), b);
  EXPECT_EQ(LineLerp(a, b, -0.5f), a);
  // The weights at 0.5 are 1/4, 1/2 and 1/4, so x is 0 + 2 + 2.
  EXPECT_EQ(QuadraticBezier(a, b, c, 0.5f), (Vector{4, 4, 1}));
  EXPECT_EQ(CubicBezier(a, a, c, c, 0.5f), (Vector{4, 0, 2}));
  EXPECT_EQ(NOrderBezier({a, b}, 0.25f), LineLerp(a, b, 0.25f));
  EXPECT_THROW(NOrderBezier({a}, 0.5f), std::invalid_argument);
}

}  // namespace

}  // namespace client
