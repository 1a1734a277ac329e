/*
 * Decides which teams win a finished round, then works out the points from the same hands. Winners
 * come first because, outside All Fives, the points are what the other teams hold. Each hand that
 * is counted must be present, as CountPips dereferences it unchecked.
 */
#include "domino_scores.h"

#include <algorithm>
#include <limits>

namespace service {

namespace {

using Player = data::DominoRoomPlayerGameData;

/// Returns the number of pips in the hands of a player and their partner. In All Fives mode, counts only the player's
/// own hand, like data::ScoreRemainingHands.
int CountPipsForComparison(data::DominoGameMode mode, const std::vector<Player>& players, const Player& player) {
  if (mode == data::DominoGameMode::AllFives) {
    return CountPips(player);
  }
  int pips = 0;
  for (const Player& other : players) {
    pips += other.TeamNumber == player.TeamNumber ? CountPips(other) : 0;
  }
  return pips;
}

std::set<int> FindWinners(data::DominoGameMode mode, const std::vector<Player>& players) {
  if (auto winner = std::ranges::find_if(players, &Player::IsHandEmpty); winner != players.end()) {
    return {winner->TeamNumber};
  }
  // A lower total drops the teams found so far, and an equal one joins them. Totals of 12, 13, 12,
  // 13 for teams 1, 2, 1, 2 leave {1}, as the set absorbs the partner's repeat.
  int fewestPips = std::numeric_limits<int>::max();
  std::set<int> winners;
  for (const Player& player : players) {
    int pips = CountPipsForComparison(mode, players, player);
    if (pips < fewestPips) {
      fewestPips = pips;
      winners.clear();
    }
    if (pips == fewestPips) {
      winners.insert(player.TeamNumber);
    }
  }
  return winners;
}

}  // namespace

DominoRoundScore ScoreRound(data::DominoGameMode mode, const std::vector<Player>& players) {
  DominoRoundScore score{.winners = FindWinners(mode, players)};
  if (mode == data::DominoGameMode::AllFives) {
    std::vector<int> pipsByHand;
    std::ranges::transform(players, std::back_inserter(pipsByHand), CountPips);
    bool hasPlayerGoneOut = std::ranges::any_of(players, &Player::IsHandEmpty);
    score.points = data::ScoreRemainingHands(pipsByHand, hasPlayerGoneOut);
  } else if (score.winners.size() == 1) {
    // Skipped after a draw, so points stay 0. Losing hands of 9 and 4 pips with frozen scores of 3
    // and 0 bring 16.
    for (const Player& player : players) {
      if (!score.winners.contains(player.TeamNumber)) {
        score.points += CountPips(player) + player.FrozenScore;
      }
    }
  }
  return score;
}

}  // namespace service
