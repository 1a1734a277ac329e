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

namespace {

int RoundToFives(int points) { return static_cast<int>(std::lround(points / 5.0)) * 5; }

}  // namespace

int ScoreOpenEnds(int sumOfEnds) { return sumOfEnds % 5 == 0 ? sumOfEnds : 0; }

int ScoreRemainingHands(const std::vector<int>& pipsByHand, bool hasPlayerGoneOut) {
  int winnerPips = std::ranges::min(pipsByHand);
  // A hand with only 0|0 has no pips either, but loses to the player who has gone out.
  bool isDraw = !hasPlayerGoneOut && std::ranges::count(pipsByHand, winnerPips) > 1;
  if (isDraw) {
    return 0;
  }
  int pipsInOtherHands = std::accumulate(pipsByHand.begin(), pipsByHand.end(), 0) - winnerPips;
  return RoundToFives(pipsInOtherHands - winnerPips);
}

}  // namespace data
