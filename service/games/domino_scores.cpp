#include "domino_scores.h"

#include <algorithm>
#include <limits>

namespace service {

namespace {

using Player = data::DominoRoomPlayerGameData;

std::set<int> FindWinners(data::DominoGameMode mode, const std::vector<Player>& players) {
  if (auto out = std::ranges::find_if(players, &Player::IsHandEmpty); out != players.end()) {
    return {out->TeamNumber};
  }
  int lowest = std::numeric_limits<int>::max();
  std::set<int> winners;
  for (const Player& player : players) {
    int sum = 0;
    for (const Player& other : players) {
      bool counts = mode == data::DominoGameMode::AllFives ? &other == &player : other.TeamNumber == player.TeamNumber;
      sum += counts ? CountPips(other) : 0;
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

DominoRoundScore CountRound(data::DominoGameMode mode, const std::vector<Player>& players) {
  DominoRoundScore score{.winners = FindWinners(mode, players)};
  if (mode == data::DominoGameMode::AllFives) {
    std::vector<int> hands;
    std::ranges::transform(players, std::back_inserter(hands), CountPips);
    score.points = data::CountHandsInFives(hands, std::ranges::any_of(players, &Player::IsHandEmpty));
  } else if (score.winners.size() == 1) {
    for (const Player& player : players) {
      score.points += score.winners.contains(player.TeamNumber) ? 0 : CountPips(player) + player.FrozenScore;
    }
  }
  return score;
}

}  // namespace service
