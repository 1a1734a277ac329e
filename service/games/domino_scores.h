#pragma once

#include <set>

#include "data/domino_rules.h"

namespace service {

/// The result of a round.
struct DominoRoundScore {
  std::set<int> winners;  // numbers of the teams; several after a draw
  int points = 0;         // for the winner; 0 after a draw
};

/// Scores the hands at the end of a round. The winner is the team of the player who has no tiles left or, if everybody
/// has some, the team with the fewest pips. It gets a point for each of the losers' pips: those in their hands, and
/// those that were frozen in earlier rounds. All Fives mode uses a different formula: see data::ScoreRemainingHands.
DominoRoundScore ScoreRound(data::DominoGameMode mode, const std::vector<data::DominoRoomPlayerGameData>& players);

inline int CountPips(const data::DominoRoomPlayerGameData& player) { return data::CountPips(*player.Hand); }

}  // namespace service
