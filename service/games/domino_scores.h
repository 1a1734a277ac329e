#pragma once

#include <set>

#include "data/domino_rules.h"

namespace service {

/// The result of a round.
struct DominoRoundScore {
  std::set<int> winners;  // team numbers; several if nobody went out and the lowest hands are equal
  int points = 0;         // for the winner; 0 if there are several
};

/// Scores the hands at the end of a round. The winner is the player who went out, or else the one with the fewest pips.
/// In pairs, partners count together. The winner gets the pips of the losers and those frozen in earlier rounds.
DominoRoundScore ScoreRound(data::DominoGameMode mode, const std::vector<data::DominoRoomPlayerGameData>& players);

inline int CountPips(const data::DominoRoomPlayerGameData& player) { return data::CountPips(*player.Hand); }

}  // namespace service
