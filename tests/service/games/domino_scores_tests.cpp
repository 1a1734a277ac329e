#include <gtest/gtest.h>

#include <algorithm>

#include "service/games/domino_line.h"
#include "service/games/domino_scores.h"

namespace service {

namespace {

using Mode = data::DominoGameMode;
using Tile = data::DominoTileSchema;

/// Converts two digits to a tile, such as 25 to 2|5.
Tile ToTile(int digits) { return {.FirstEnd = digits / 10, .SecondEnd = digits % 10}; }

TEST(DominoLineTest, SumsUpItsEnds) {
  struct Move {
    int tile;
    std::optional<int> index;
    int sum;  // sum of the open ends after this move
  };
  const std::pair<Mode, std::vector<Move>> lines[] = {
      {Mode::Classic, {{64, {}, 10}, {66, 0, 16}, {61, 1, 5}, {41, 0, 2}}},
      {Mode::Classic, {{55, {}, 10}, {53, 0, 13}, {45, 0, 7}}},
      // The spinner counts until both of its sides are taken. Its other ends count once they have a tile.
      {Mode::AllFives, {{55, {}, 10}, {53, 0, 13}, {45, 0, 7}, {50, 0, 7}, {25, 0, 9}, {33, 1, 12}}},
      // The first double is the spinner, even in the middle of the line.
      {Mode::AllFives, {{25, {}, 7}, {55, 0, 12}, {51, 1, 3}, {54, 1, 7}, {44, 3, 11}, {43, 4, 6}}},
  };
  for (const auto& [mode, moves] : lines) {
    DominoLine line(mode);
    for (const Move& move : moves) {
      Tile tile = ToTile(move.tile);
      ASSERT_TRUE(!move.index || line.Fits(tile, *move.index)) << tile.ToText();
      EXPECT_EQ(line.SumOfEndsAfterLaying(tile, move.index), move.sum) << tile.ToText();
      line.Lay(tile, move.index);
      EXPECT_EQ(line.SumOfEnds(), move.sum) << tile.ToText();
    }
  }
}

TEST(DominoLineTest, ConnectsSpinnersOnFourSidesAndOthersOnTwo) {
  for (auto [mode, sides] : {std::pair(Mode::AllFives, 4), std::pair(Mode::Goat, 2)}) {
    DominoLine line(mode);
    line.Lay(ToTile(55), {});
    EXPECT_EQ(line.Tiles()[0].IsSpinner, mode == Mode::AllFives);
    for (int i = 0; i < sides; ++i) {
      ASSERT_TRUE(line.Fits(ToTile(50 + i), 0));
      line.Lay(ToTile(50 + i), 0);
    }
    EXPECT_FALSE(line.Fits(ToTile(54), 0));
    EXPECT_FALSE(line.Fits(ToTile(54)));
    EXPECT_TRUE(line.Fits(ToTile(14), 2));
    line.Lay(ToTile(11), 2);
    EXPECT_FALSE(line.Tiles().back().IsSpinner);
  }
}

TEST(DominoScoresTest, ScoresRounds) {
  struct Case {
    Mode mode;
    int teams;
    std::vector<std::vector<int>> hands;  // by seat
    std::set<int> winners;
    int points;
  };
  const Case cases[] = {
      {Mode::Classic, 2, {{}, {66, 10}}, {0}, 13},
      {Mode::Classic, 3, {{11}, {66}, {12}}, {0}, 15},  // nobody can play any more
      {Mode::Classic, 2, {{12}, {30}}, {0, 1}, 0},
      {Mode::Classic, 2, {{}, {00}}, {0}, 0},
      {Mode::Goat, 2, {{66}, {}, {10}, {55, 44}}, {1}, 13},  // partners don't pay each other
      {Mode::Goat, 2, {{10}, {20}, {66}, {21}}, {1}, 13},    // together, they hold fewer points
      {Mode::AllFives, 3, {{12}, {30}, {64}}, {0, 1}, 0},
      {Mode::AllFives, 3, {{13}, {23}, {64}}, {0}, 10},  // 11, rounded to the nearest five
      {Mode::AllFives, 3, {{}, {24}, {34}}, {0}, 15},
      {Mode::AllFives, 3, {{}, {00}, {34}}, {0}, 5},
      {Mode::AllFives, 2, {{}, {66}}, {0}, 10},
  };
  for (const Case& round : cases) {
    std::vector<data::DominoRoomPlayerGameData> players;
    for (const std::vector<int>& hand : round.hands) {
      auto& player = players.emplace_back();
      player.TeamNumber = static_cast<int>(players.size() - 1) % round.teams;
      player.HandSize = static_cast<int>(hand.size());
      std::ranges::transform(hand, std::back_inserter(player.Hand.emplace()), ToTile);
    }
    DominoRoundScore score = ScoreRound(round.mode, players);
    SCOPED_TRACE(&round - cases);
    EXPECT_EQ(score.winners, round.winners);
    EXPECT_EQ(score.points, round.points);
  }
}

}  // namespace

}  // namespace service
