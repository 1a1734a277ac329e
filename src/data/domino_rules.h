#pragma once

#include "domino.h"

// How the points of Domino are counted, by the clients and by the service.

namespace data {

int CountPips(const std::vector<DominoTileSchema>& hand);

/// What open ends with so many pips bring in All Fives.
int CountFives(int sumOfEnds);

/// What the hands bring to the winner when a round of All Fives ends, by the pips in each: all but twice the lowest
/// hand, to the nearest five. Partners are no exception. Nothing if several hold the least and nobody has gone out.
int CountHandsInFives(const std::vector<int>& hands, bool hasSomebodyGoneOut);

}  // namespace data
