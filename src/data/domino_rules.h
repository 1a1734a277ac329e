#pragma once

#include "domino.h"

// Domino rules shared by the client and the service.

namespace data {

/// True if, in this mode, tiles can be connected to all four sides of the first double of a round.
bool HasSpinner(DominoGameMode mode);

int CountPips(const std::vector<DominoTileSchema>& hand);

/// Returns the score for a move in All Fives mode. `sumOfEnds` is the total number of pips at the open ends of the
/// line.
int ScoreOpenEnds(int sumOfEnds);

/// Returns the score that the winner of a round gets in All Fives mode. It is the number of pips in all other hands,
/// including a partner's, minus the pips in the winner's own hand, rounded to the nearest five. Returns 0 for a draw:
/// nobody has played their last tile, and several hands tie for the fewest pips.
int ScoreRemainingHands(const std::vector<int>& pipsByHand, bool hasPlayerGoneOut);

}  // namespace data
