#pragma once

#include "domino.h"

// Domino rules shared by the client and the service.

namespace data {

/// True if tiles can be connected to all four sides of the first double of a round.
bool HasSpinner(DominoGameMode mode);

int CountPips(const std::vector<DominoTileSchema>& hand);

/// Returns the All Fives score for open ends with this many pips in total.
int ScoreOpenEnds(int sumOfEnds);

/// Returns the winner's All Fives score for the pips that are left in the hands at the end of a round: the pips of all
/// other hands, including a partner's, minus those of the lowest hand, rounded to the nearest five. Returns 0 if nobody
/// has gone out and several hands tie for the lowest.
int ScoreRemainingHands(const std::vector<int>& pipsByHand, bool hasPlayerGoneOut);

}  // namespace data
