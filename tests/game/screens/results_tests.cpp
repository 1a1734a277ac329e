/*
 * Checks how the results of a game become the outcome that one player sees. Each case lists places
 * and types, the test turns them into results with ascending player IDs, and GetGameOverState is
 * asked about player 1 and about somebody who didn't play.
 */
#include <gtest/gtest.h>

#include "game/screens/game_over_screen.h"

namespace client {

namespace {

TEST(GameResults, ShowThePlayersOutcome) {
  using enum data::PlayerGameResultType;
  struct Case {
    std::vector<std::pair<int, data::PlayerGameResultType>> results;  // place and type, starting with the player
    data::GameOverOutcome outcome;
    GameOverState state;
  };
  using Outcome = data::GameOverOutcome;
  // The place decides, not the type: a Win in place 3 of 3 is a Defeat, but a shared last place is
  // not. A Draw needs the outcome of the whole game to be Draw as well. A single player is both
  // first and last, and last counts.
  const Case cases[] = {
      {{{1, Win}, {2, Finish}, {3, Lose}}, Outcome::Normal, GameOverState::Victory},
      {{{3, Win}, {2, Finish}, {1, Win}}, Outcome::Normal, GameOverState::Defeat},  // alone in the last place
      {{{2, Finish}, {1, Win}, {3, Lose}}, Outcome::Normal, GameOverState::Results},
      {{{2, Lose}, {1, Win}, {2, Lose}}, Outcome::Normal, GameOverState::Results},
      {{{2, Draw}, {1, Finish}, {2, Draw}}, Outcome::Draw, GameOverState::Draw},
      {{{2, Draw}, {1, Finish}, {2, Draw}}, Outcome::Normal, GameOverState::Results},
      {{{1, Win}}, Outcome::Normal, GameOverState::Defeat},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(&each - cases);
    data::GameOverData<data::PlayerResultData> gameOver{.PlayerResults = std::vector<data::PlayerResultData>(),
                                                        .Outcome = each.outcome};
    for (auto [place, type] : each.results) {
      data::PlayerResultData& result = gameOver.PlayerResults->emplace_back();
      // The size already includes the new entry, so the IDs are 1, 2, 3 and the first entry
      // belongs to player 1.
      result.Id = std::ssize(*gameOver.PlayerResults);
      result.Place = place;
      result.Type = type;
    }
    EXPECT_EQ(GetGameOverState(gameOver, 1), each.state);
    EXPECT_EQ(GetGameOverState(gameOver, 9), GameOverState::Results);  // not in this game
  }
  EXPECT_EQ(GetGameOverState({}, 1), GameOverState::Results);
}

}  // namespace

}  // namespace client
