#pragma once

#include "domino.h"

// What the clients and the service have to see alike in Domino: the spinner, and the points.

namespace data {

/// Whether the first double of a round is joined on all four sides.
bool HasSpinner(DominoGameMode mode);

int CountPips(const std::vector<DominoTileSchema>& hand);

/// What open ends with so many pips bring in All Fives.
int CountFives(int sumOfEnds);

/// What the hands bring to the winner when a round of All Fives ends, by the pips in each: all but twice the lowest
/// hand, to the nearest five. Partners are no exception. Nothing if several hold the least and nobody has gone out.
int CountHandsInFives(const std::vector<int>& hands, bool hasSomebodyGoneOut);

}  // namespace data
