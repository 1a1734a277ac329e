/*
 * Plays whole domino matches through the public interface of DominoMatch and checks what its views
 * show. The checker keeps the table and hands from its previous call and compares them with the
 * current ones, so it has to be called after each single change of the match. Tests drive a match
 * in one loop: while no seat is active they call ContinueAfterPause, otherwise the active seat
 * moves, until Result has a value. Random moves are retried until one is accepted, which relies on
 * rejected moves changing nothing. Random generators have fixed seeds, and several tests also
 * check that the cases they are about really came up.
 */
#include <gtest/gtest.h>

#include <bitset>
#include <set>

#include "service/games/domino_match.h"
#include "service/games/domino_scores.h"

namespace service {

namespace {

using Mode = data::DominoGameMode;
using PlayerState = data::DominoRoomPlayerGameplayState;
using RoundState = data::DominoRoomGameplayState;
using Ending = data::PlayerGameResultType;
using Tile = data::DominoTileSchema;
using Player = data::DominoRoomPlayerGameData;

data::DominoSettings Settings(Mode mode, int seats, data::TeamSize teamSize = data::TeamSize::Solo, int target = 100) {
  data::DominoSettings settings;
  settings.Seats = seats;
  settings.Mode = mode;
  settings.TargetScore = target;
  settings.TeamSize = teamSize;
  return settings;
}

/// Returns everything that players and spectators can see of a match.
std::string Describe(const DominoMatch& match, int seats) {
  std::string text;
  // Starts at Spectator and counts up through the seats, so Spectator has to be the number right
  // below seat 0.
  for (int viewer = DominoMatch::Spectator; viewer < seats; ++viewer) {
    text += json::ToText(match.GetTableView(viewer), json::Plain);
    for (int seat = 0; seat < seats; ++seat) {
      // Each seat is described for each viewer. A change in a hand that is hidden from others
      // still shows up in its owner's view.
      text += json::ToText(match.GetSeatView(seat, viewer), json::Plain);
    }
  }
  return text;
}

/// Makes a random legal move for the player whose turn it is.
void PlayRandomMove(DominoMatch& match, core::Random& random) {
  // Somebody must have to act: at() throws if the match is paused or over.
  int seat = match.ActiveSeats().at(0);
  data::DominoRoomGameData table = match.GetTableView(seat);
  Player player = match.GetSeatView(seat, seat);
  std::string error;
  // The views are read once before the loop. They stay valid for all tries because a rejected move
  // leaves the match as it was. The loop ends only if the player has at least one legal move.
  do {
    if (player.State == PlayerState::BoneyardDrawer) {
      error = match.DrawBoneyard(seat, random.Integer(0, static_cast<int>(table.Boneyard.size())));
    } else {
      // The upper bound of Integer has to be exclusive, as the result is used directly as an index
      // into the hand.
      Tile tile = (*player.Hand)[random.Integer(0, player.HandSize)];
      // A leader opens an empty table and so names only a tile. Later tiles also need the index of
      // the table tile that they are laid against.
      error = player.State == PlayerState::Leader
                  ? match.Lead(seat, tile)
                  : match.LayTile(seat, tile, random.Integer(0, static_cast<int>(table.Table.size())));
    }
  } while (!error.empty());
}

/// Checks each step of a match by comparing two states, as clients do.
class DominoMatchChecker {
 public:
  // The first CheckStep has no earlier state to compare with, so it checks only the tiles and
  // stores the state. CheckEnd can therefore be called right after construction. The match is held
  // by reference and must outlive the checker.
  DominoMatchChecker(const DominoMatch& match, const data::DominoSettings& settings)
      : _match(match), _settings(settings) {
    CheckStep();
  }

  // Call this after each accepted move and each ContinueAfterPause. Two moves between calls could
  // change the hands by two tiles, which CheckChange reports as an error.
  void CheckStep() {
    data::DominoRoomGameData table = _match.GetTableView(-1);
    std::vector<Player> players;
    for (int seat = 0; seat < _settings.Seats; ++seat) {
      // Each hand is read through its owner's view, the only one that contains it during a round.
      players.push_back(_match.GetSeatView(seat, seat));
    }
    CheckTiles(table, players);
    if (!_players.empty()) {
      CheckChange(table, players);
    }
    // A round is blocked if it finishes while everybody still holds tiles. The flag stays set for
    // the rest of the match.
    wasRoundBlocked = wasRoundBlocked ||
                      (table.State == RoundState::RoundFinished && std::ranges::none_of(players, &Player::IsHandEmpty));
    // Runs only on the step that finishes the round. Another step in the same state would
    // otherwise add the frozen points a second time.
    if (_settings.Mode == Mode::Goat && table.State != _table.State && table.State == RoundState::RoundFinished) {
      CheckGoat(table, players);
    }
    // The old state is replaced last, because the checks above compare against it.
    _table = std::move(table);
    _players = std::move(players);
  }

  // Call this only when the match has a result. It compares that result with the scores stored by
  // the latest CheckStep.
  void CheckEnd() const {
    std::vector<Outcome> result = *_match.Result();
    ASSERT_EQ(std::ssize(result), _settings.Seats);
    for (int seat = 0; seat < _settings.Seats; ++seat) {
      bool hasWon = _table.Teams[_players[seat].TeamNumber].Score >= _settings.TargetScore;
      EXPECT_EQ(result[seat].type, hasWon ? Ending::Win : Ending::Lose);
      EXPECT_EQ(result[seat].place == 1, hasWon);
      EXPECT_TRUE(_players[seat].IsGameFinished());
    }
    auto hasEnough = [this](const data::DominoTeamSchema& team) { return team.Score >= _settings.TargetScore; };
    // Exactly one team may have reached the target, so a match can't end with two teams above it.
    EXPECT_EQ(std::ranges::count_if(_table.Teams, hasEnough), 1);
  }

  bool wasRoundBlocked = false;
  int frozenPoints = 0;  // points that were paid out a round later

 private:
  static void CheckTiles(const data::DominoRoomGameData& table, const std::vector<Player>& players) {
    // The number is 10 * FirstEnd + SecondEnd: 0|0 gives 0, 2|5 gives 25 and 6|6 gives 66, which
    // needs 67 bits.
    std::bitset<67> seenTiles;  // numbers up to 66
    auto add = [&](const Tile& tile) {
      std::size_t number = 10 * tile.FirstEnd + tile.SecondEnd;
      EXPECT_FALSE(seenTiles[number]) << tile.ToText();
      seenTiles.set(number);
    };
    std::ranges::for_each(table.Table, add, &data::DominoTableTileSchema::Tile);
    for (const Player& player : players) {
      EXPECT_EQ(std::ssize(*player.Hand), player.HandSize);
      std::ranges::for_each(*player.Hand, add);
    }
    // The tiles in the boneyard are hidden, so only its filled slots are counted. With 20
    // different tiles on the table and in the hands, 8 slots must be filled to make up the 28
    // tiles of a double-six set.
    auto hiddenCount = std::ranges::count(table.Boneyard, false, &data::DominoBoneyardSlotSchema::IsEmpty);
    EXPECT_EQ(static_cast<std::ptrdiff_t>(seenTiles.count()) + hiddenCount, 28);
  }

  void CheckChange(const data::DominoRoomGameData& table, const std::vector<Player>& players) const {
    bool isNewRound = table.RoundNumber != _table.RoundNumber;
    // Hands are dealt anew between rounds, so their sizes are compared only within a round.
    if (isNewRound) {
      EXPECT_EQ(table.RoundNumber, _table.RoundNumber + 1);
      EXPECT_EQ(_table.State, RoundState::RoundFinished);
      EXPECT_TRUE(table.Table.empty());
    } else {
      int passers = 0;
      int changes = 0;
      for (int seat = 0; seat < _settings.Seats; ++seat) {
        // Counts only players who have become passers in this step, not those who already were.
        passers += players[seat].State == PlayerState::Passer && _players[seat].State != PlayerState::Passer;
        // Laying or drawing a tile changes one hand by one. The sum over all seats also catches a
        // tile that moves from one hand to another, which would count as 2.
        changes += std::abs(players[seat].HandSize - _players[seat].HandSize);
      }
      EXPECT_LE(passers, 1);
      EXPECT_LE(changes, 1);
    }
    for (std::size_t i = 0; i < table.Teams.size(); ++i) {
      // The round score restarts at zero in a new round, so there the whole of it is new. Within a
      // round, a team that goes from 10 to 25 round points must also gain 15 in its total score.
      int before = isNewRound ? 0 : _table.Teams[i].RoundScore;
      EXPECT_EQ(table.Teams[i].Score - _table.Teams[i].Score, table.Teams[i].RoundScore - before);
    }
  }

  /// The losers pay for their tiles, and also for those of the last round if it was a draw.
  void CheckGoat(const data::DominoRoomGameData& table, const std::vector<Player>& players) {
    auto isWinner = [&](const Player& player) {
      return table.Teams[player.TeamNumber].State == data::DominoRoomTeamGameplayState::RoundWinners;
    };
    // Several winning teams mean a draw, in which nobody pays and the points are frozen instead.
    bool isDraw = std::ranges::count(table.Teams, data::DominoRoomTeamGameplayState::RoundWinners,
                                     &data::DominoTeamSchema::State) > 1;
    int paidPoints = 0;
    for (int seat = 0; seat < _settings.Seats; ++seat) {
      bool pays = !isDraw && !isWinner(players[seat]);
      // Combines the new hand with the old frozen score, since the new frozen score is already
      // zero after a decided round. A loser with 9 pips in hand and 4 frozen points pays 13, of
      // which 4 count as frozenPoints. In a draw, the same player would have 13 frozen points.
      paidPoints += pays ? CountPips(players[seat]) + _players[seat].FrozenScore : 0;
      frozenPoints += pays ? _players[seat].FrozenScore : 0;
      EXPECT_EQ(players[seat].FrozenScore, isDraw ? CountPips(players[seat]) + _players[seat].FrozenScore : 0);
    }
    for (const data::DominoTeamSchema& team : table.Teams) {
      bool hasWon = team.State == data::DominoRoomTeamGameplayState::RoundWinners;
      EXPECT_EQ(team.RoundScore, hasWon ? paidPoints : 0);
    }
  }

  const DominoMatch& _match;
  const data::DominoSettings _settings;
  data::DominoRoomGameData _table;
  std::vector<Player> _players;
};

// Plays 200 random matches for each of 12 combinations of mode, seats and team size, and checks
// every step.
TEST(DominoMatchTest, EndsWithAnyMoves) {
  core::Random random(1);
  for (Mode mode : {Mode::Classic, Mode::AllFives, Mode::Goat}) {
    for (auto [seats, teamSize] : {std::pair(2, data::TeamSize::Solo), std::pair(3, data::TeamSize::Solo),
                                   std::pair(4, data::TeamSize::Solo), std::pair(4, data::TeamSize::Duo)}) {
      // These collect over all 200 matches, since a single match may have neither a blocked round
      // nor frozen points.
      bool wasRoundBlocked = false;
      int frozenPoints = 0;
      for (int i = 0; i < 200; ++i) {
        data::DominoSettings settings = Settings(mode, seats, teamSize);
        DominoMatch match(settings, random);
        DominoMatchChecker checker(match, settings);
        while (!match.Result()) {
          // No active seat and no result means that the match is pausing and must be told to go
          // on.
          if (match.ActiveSeats().empty()) {
            ASSERT_TRUE(match.ContinueAfterPause());
          } else {
            PlayRandomMove(match, random);
          }
          checker.CheckStep();
        }
        checker.CheckEnd();
        wasRoundBlocked = wasRoundBlocked || checker.wasRoundBlocked;
        frozenPoints += checker.frozenPoints;
        // Failed checks inside the checker don't stop this test by themselves. This line ends it
        // at the first match that had one.
        ASSERT_FALSE(HasFailure());
      }
      EXPECT_TRUE(wasRoundBlocked);
      EXPECT_EQ(frozenPoints > 0, mode == Mode::Goat);
    }
  }
}

TEST(DominoMatchTest, RejectsWrongMovesAndChangesNothing) {
  core::Random random(2);
  std::set<PlayerState> states;
  for (int i = 0; i < 20; ++i) {
    DominoMatch match(Settings(Mode::Classic, 2), random);
    // Stops when the round ends or after 40 steps. While the round runs, both players hold tiles,
    // which the calls of front() below need.
    for (int move = 0; move < 40 && match.GetTableView(-1).State == RoundState::OneAttacks; ++move) {
      if (match.ActiveSeats().empty()) {
        match.ContinueAfterPause();
        continue;
      }
      int seat = match.ActiveSeats()[0];
      int other = 1 - seat;
      PlayerState state = match.GetSeatView(seat, seat).State;
      states.insert(state);
      std::string before = Describe(match, 2);
      Tile own = match.GetSeatView(seat, seat).Hand->front();
      Tile foreign = match.GetSeatView(other, other).Hand->front();
      data::DominoRoomGameData table = match.GetTableView(seat);
      // One past the last tile on the table. On an empty table this is 0, so that even the first
      // index is wrong for a leader.
      auto end = static_cast<int>(table.Table.size());
      // All ten calls are made while the list is built, before the first comparison. The single
      // check of the views below therefore covers all of them.
      for (const std::string& error :
           {match.Lead(other, foreign), match.Lead(seat, foreign), match.LayTile(other, foreign, 0),
            match.LayTile(seat, foreign, 0), match.LayTile(seat, own, -1), match.LayTile(seat, own, end),
            match.LayTile(seat, {.FirstEnd = 99, .SecondEnd = -5}, 0), match.DrawBoneyard(other, 0),
            match.DrawBoneyard(seat, -1), match.DrawBoneyard(seat, static_cast<int>(table.Boneyard.size()))}) {
        EXPECT_NE(error, "");
      }
      // Slot 0 is a valid index, so here only the player's state can be the reason for the
      // refusal.
      if (state != PlayerState::BoneyardDrawer) {
        EXPECT_NE(match.DrawBoneyard(seat, 0), "");
      }
      EXPECT_FALSE(match.ContinueAfterPause());
      ASSERT_EQ(Describe(match, 2), before);
      PlayRandomMove(match, random);
    }
  }
  // Shows that the wrong moves were tried in each of these three states, and that an active player
  // was in no other.
  EXPECT_EQ(states, (std::set{PlayerState::Leader, PlayerState::Attacker, PlayerState::BoneyardDrawer}));
}

TEST(DominoMatchTest, ShowsPlayersTheirOwnTilesAndThoseTheyWillDraw) {
  core::Random random(3);
  int draws = 0;
  for (int i = 0; i < 20; ++i) {
    DominoMatch match(Settings(Mode::Classic, 3), random);
    while (match.GetTableView(-1).State == RoundState::OneAttacks) {
      for (int seat = 0; seat < 3; ++seat) {
        for (int viewer : {DominoMatch::Spectator, 0, 1, 2}) {
          EXPECT_EQ(match.GetSeatView(seat, viewer).Hand.has_value(), seat == viewer);
        }
      }
      if (match.ActiveSeats().empty()) {
        match.ContinueAfterPause();
        continue;
      }
      int seat = match.ActiveSeats()[0];
      std::vector<Tile> fate = match.GetTableView(seat).BoneyardFate;
      bool isDrawer = match.GetSeatView(seat, seat).State == PlayerState::BoneyardDrawer;
      // Only a player who has to draw learns the coming tiles, and the next player sees none of
      // them.
      EXPECT_EQ(fate.empty(), !isDrawer);
      EXPECT_TRUE(match.GetTableView((seat + 1) % 3).BoneyardFate.empty());
      PlayRandomMove(match, random);
      if (isDrawer) {
        ++draws;
        // The slot was picked at random, yet the drawn tile is the first one foretold. The order
        // of the tiles thus doesn't depend on the chosen slot.
        EXPECT_EQ(match.GetSeatView(seat, seat).Hand->back(), fate.front());
        // A draw uses up exactly one entry. As a player who needn't draw has an empty list, the
        // list must end with the tile that ends the drawing.
        EXPECT_EQ(match.GetTableView(seat).BoneyardFate, std::vector(fate.begin() + 1, fate.end()));
      }
    }
    // The round is over, so players now see each other's hands.
    EXPECT_TRUE(match.GetSeatView(0, 1).Hand);
  }
  // Without any draw, the checks for drawers would have passed without testing anything.
  EXPECT_GT(draws, 0);
}

TEST(DominoMatchTest, FirstRoundBeginsWithTheRightDouble) {
  core::Random random(4);
  // With all tiles dealt, the first entry decides: 6|6 in the classic mode and 1|1 in the goat
  // mode.
  for (auto [mode, order] : {std::pair(Mode::Classic, std::vector{6, 5, 4, 3, 2, 1, 0}),
                             std::pair(Mode::Goat, std::vector{1, 2, 3, 4, 5, 6, 0})}) {
    for (int i = 0; i < 100; ++i) {
      DominoMatch match(Settings(mode, 4, data::TeamSize::Duo), random);
      int leader = match.ActiveSeats().at(0);
      Player player = match.GetSeatView(leader, leader);
      EXPECT_EQ(std::ranges::count(*player.Hand, true, &Tile::CanBeLeadTile), 1);
      Tile lead = *std::ranges::find(*player.Hand, true, &Tile::CanBeLeadTile);
      EXPECT_EQ(lead, (Tile{.FirstEnd = order[0], .SecondEnd = order[0]}));  // all tiles are dealt, so somebody has it
      Tile other = *std::ranges::find(*player.Hand, false, &Tile::CanBeLeadTile);
      // The wrong lead is tried first, because the accepted one ends the player's turn as leader.
      EXPECT_NE(match.Lead(leader, other), "");
      EXPECT_EQ(match.Lead(leader, lead), "");
    }
  }
}

TEST(DominoMatchTest, OnlyTheLeavingPlayerLoses) {
  core::Random random(5);
  // The expected types and places are listed by seat, and seat 1 is the one that leaves. With
  // teams, its partner in seat 3 doesn't win either but gets the bet back.
  const std::tuple<int, data::TeamSize, bool, std::vector<std::pair<Ending, int>>> cases[] = {
      {2, data::TeamSize::Solo, false, {{Ending::Win, 1}, {Ending::Surrender, 2}}},
      {3, data::TeamSize::Solo, true, {{Ending::Win, 1}, {Ending::Timeout, 3}, {Ending::Win, 1}}},
      {4,
       data::TeamSize::Duo,
       false,
       {{Ending::Win, 1}, {Ending::Surrender, 4}, {Ending::Win, 1}, {Ending::BetReturn, 3}}},
  };
  for (const auto& [seats, teamSize, isTimeout, expected] : cases) {
    DominoMatch match(Settings(Mode::Classic, seats, teamSize), random);
    match.Leave(1, isTimeout);
    // Uses other arguments than the first call where that was a timeout, so a second call that
    // took effect would change the end reason.
    match.Leave(0, false);  // too late
    std::vector<Outcome> outcomes = *match.Result();
    std::vector<std::pair<Ending, int>> result;
    for (const Outcome& outcome : outcomes) {
      result.emplace_back(outcome.type, outcome.place);
    }
    EXPECT_EQ(result, expected);
    EXPECT_EQ(match.EndReason(), isTimeout ? data::GameOverOutcome::Timeout : data::GameOverOutcome::Surrender);
    EXPECT_TRUE(match.ActiveSeats().empty());
    EXPECT_FALSE(match.ContinueAfterPause());
  }
}

/// Clients show the points of the last round for a while before the match ends.
TEST(DominoMatchTest, PlayersMayLeaveAsSoonAsTheGameIsDecided) {
  core::Random random(7);
  for (Mode mode : {Mode::Classic, Mode::AllFives}) {
    data::DominoSettings settings = Settings(mode, 3);
    DominoMatch match(settings, random);
    // IsLastRound is already set during the pause after the deciding round, when the match has no
    // result yet.
    while (!match.GetTableView(DominoMatch::Spectator).IsLastRound) {
      // ContinueAfterPause returns false and does nothing while somebody has to act, so a move is
      // made only then.
      if (!match.ContinueAfterPause()) {
        PlayRandomMove(match, random);
      }
    }
    for (int seat = 0; seat < settings.Seats; ++seat) {
      EXPECT_TRUE(match.GetSeatView(seat, seat).IsGameFinished());
      match.Leave(seat, /*isTimeout=*/false);  // changes no result
    }
    EXPECT_TRUE(match.ContinueAfterPause());
    // The new checker stores the final state in its constructor, and CheckEnd compares the result
    // with those scores. Any effect of the three Leave calls would show here.
    DominoMatchChecker(match, settings).CheckEnd();
  }
}

/// Returns the fraction of two-player matches that a bot wins. `play` makes the moves of its opponent.
double BotWinRate(Mode mode, const auto& play) {
  constexpr int Count = 200;
  core::Random random(6);
  double won = 0;
  for (int i = 0; i < Count; ++i) {
    DominoMatch match(Settings(mode, 2), random);
    while (!match.Result()) {
      if (match.ActiveSeats().empty()) {
        match.ContinueAfterPause();
      } else if (match.ActiveSeats()[0] == 0) {
        // The bot sits in seat 0 and its opponent in seat 1.
        EXPECT_TRUE(match.PlayFor(0, random));
      } else {
        play(match, random);
      }
    }
    // Results are ordered by seat, so the front one belongs to the bot.
    if (match.Result()->front().place == 1) {
      ++won;
    }
  }
  return won / Count;
}

// A rate above 0.6 means more than 120 wins in 200 matches. The fixed seed makes each run play the
// same matches.
TEST(DominoMatchTest, BotsBeatRandomAndCarelessPlay) {
  for (Mode mode : {Mode::Classic, Mode::AllFives, Mode::Goat}) {
    EXPECT_GT(BotWinRate(mode, PlayRandomMove), 0.6);
    EXPECT_GT(BotWinRate(
                  mode, [](DominoMatch& match, core::Random& random) { EXPECT_TRUE(match.PlayCarelessly(1, random)); }),
              0.6);
  }
}

}  // namespace

}  // namespace service
