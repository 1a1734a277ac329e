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

int CountFives(int sumOfEnds) { return sumOfEnds % 5 ? 0 : sumOfEnds; }

int CountHandsInFives(const std::vector<int>& hands, bool hasSomebodyGoneOut) {
  int lowest = std::ranges::min(hands);
  bool isDraw = !hasSomebodyGoneOut && std::ranges::count(hands, lowest) > 1;
  int sum = std::accumulate(hands.begin(), hands.end(), 0);
  return isDraw ? 0 : static_cast<int>(std::lround((sum - 2 * lowest) / 5.0)) * 5;
}

}  // namespace data
