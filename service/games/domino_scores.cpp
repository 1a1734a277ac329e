#include "domino_scores.h"

#include <algorithm>
#include <limits>

namespace service {

namespace {

using Player = data::DominoRoomPlayerGameData;

std::set<int> FindWinners(data::DominoGameMode mode, const std::vector<Player>& players) {
  if (auto winner = std::ranges::find_if(players, &Player::IsHandEmpty); winner != players.end()) {
    return {winner->TeamNumber};
  }
  int lowest = std::numeric_limits<int>::max();
  std::set<int> winners;
  for (const Player& player : players) {
    int sum = 0;
    for (const Player& other : players) {
      bool isCounted =
          mode == data::DominoGameMode::AllFives ? &other == &player : other.TeamNumber == player.TeamNumber;
      sum += isCounted ? CountPips(other) : 0;
    }
    if (sum < lowest) {
      lowest = sum;
      winners.clear();
    }
    if (sum == lowest) {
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
    score.points = data::ScoreRemainingHands(pipsByHand, std::ranges::any_of(players, &Player::IsHandEmpty));
  } else if (score.winners.size() == 1) {
    for (const Player& player : players) {
      score.points += score.winners.contains(player.TeamNumber) ? 0 : CountPips(player) + player.FrozenScore;
    }
  }
  return score;
}

}  // namespace service
