#include "domino_scores.h"

#include <algorithm>

namespace service {

using Player = data::DominoRoomPlayerGameData;

int CountPips(const Player& player) {
  int sum = 0;
  for (const data::DominoTileSchema& tile : *player.Hand) {
    sum += tile.Sum();
  }
  return sum;
}

DominoRoundScore CountRound(data::DominoGameMode mode, const std::vector<Player>& players) {
  // The clients count the points of All Fives, too. There each hand stands for itself, even in pairs, and the winner's
  // own is taken off.
  bool isAllFives = mode == data::DominoGameMode::AllFives;
  std::vector<int> sums;
  int total = 0;
  for (const Player& player : players) {
    int& sum = sums.emplace_back();
    for (const Player& other : players) {
      sum += &other == &player || (!isAllFives && other.TeamNumber == player.TeamNumber) ? CountPips(other) : 0;
    }
    total += CountPips(player);
  }
  int lowest = std::ranges::min(sums);

  DominoRoundScore score;
  auto out = std::ranges::find_if(players, &Player::IsHandEmpty);
  for (std::size_t seat = 0; seat < players.size(); ++seat) {
    int team = players[seat].TeamNumber;
    if (out == players.end() ? sums[seat] == lowest : team == out->TeamNumber) {
      score.winners.insert(team);
    }
  }
  bool isDraw =
      score.winners.size() > 1 || (isAllFives && out == players.end() && std::ranges::count(sums, lowest) > 1);
  if (isDraw) {
    return score;
  }
  if (isAllFives) {
    score.points = (total - 2 * lowest + 2) / 5 * 5;  // to the nearest
    return score;
  }
  for (const Player& player : players) {
    score.points += score.winners.contains(player.TeamNumber) ? 0 : CountPips(player) + player.FrozenScore;
  }
  return score;
}

}  // namespace service
