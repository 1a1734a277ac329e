#pragma once

#include <set>

#include "data/domino_rules.h"

namespace service {

/// What a round has brought.
struct DominoRoundScore {
  std::set<int> winners;  // teams: several if nobody went out and they hold the same
  int points = 0;         // for the winners; none where there are several
};

/// Counts the hands at the end of a round. Who went out has won, or else who holds the fewest pips, in pairs both
/// partners together. He gets what the losers hold, and what is frozen of earlier rounds.
DominoRoundScore CountRound(data::DominoGameMode mode, const std::vector<data::DominoRoomPlayerGameData>& players);

inline int CountPips(const data::DominoRoomPlayerGameData& player) { return data::CountPips(*player.Hand); }

}  // namespace service
