#include "domino_rules.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace data {

bool HasSpinner(DominoGameMode mode) { return mode == DominoGameMode::AllFives; }

int CountPips(const std::vector<DominoTileSchema>& hand) {
  return std::accumulate(hand.begin(), hand.end(), 0,
                         [](int sum, const DominoTileSchema& tile) { return sum + tile.Sum(); });
}

int ScoreOpenEnds(int sumOfEnds) { return sumOfEnds % 5 ? 0 : sumOfEnds; }

int ScoreRemainingHands(const std::vector<int>& pipsByHand, bool hasPlayerGoneOut) {
  int lowest = std::ranges::min(pipsByHand);
  bool isDraw = !hasPlayerGoneOut && std::ranges::count(pipsByHand, lowest) > 1;
  int sum = std::accumulate(pipsByHand.begin(), pipsByHand.end(), 0);
  return isDraw ? 0 : static_cast<int>(std::lround((sum - 2 * lowest) / 5.0)) * 5;
}

}  // namespace data
