#include "domino_scores.h"

#include <algorithm>
#include <numeric>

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

/// As the clients count it, too: all that is left but twice the lowest hand, to the nearest five. Partners are no
/// exception.
int CountAllFives(const std::vector<Player>& players) {
  std::vector<int> hands;
  std::ranges::transform(players, std::back_inserter(hands), CountPips);
  int lowest = std::ranges::min(hands);
  bool isDraw = std::ranges::none_of(players, &Player::IsHandEmpty) && std::ranges::count(hands, lowest) > 1;
  return isDraw ? 0 : (std::reduce(hands.begin(), hands.end()) - 2 * lowest + 2) / 5 * 5;
}

}  // namespace

int CountPips(const Player& player) {
  return std::accumulate(player.Hand->begin(), player.Hand->end(), 0,
                         [](int sum, const data::DominoTileSchema& tile) { return sum + tile.Sum(); });
}

DominoRoundScore CountRound(data::DominoGameMode mode, const std::vector<Player>& players) {
  DominoRoundScore score{.winners = FindWinners(mode, players)};
  if (mode == data::DominoGameMode::AllFives) {
    score.points = CountAllFives(players);
  } else if (score.winners.size() == 1) {
    for (const Player& player : players) {
      score.points += score.winners.contains(player.TeamNumber) ? 0 : CountPips(player) + player.FrozenScore;
    }
  }
  return score;
}

}  // namespace service
