/*
 * Implements the seat labels, the matching of tiles to open ends and the team lookup for Domino. A
 * caller can first ask a tile which part connects, then pass that part on to get its pips.
 */
#include "domino.h"

#include <algorithm>

namespace data {

std::string_view GetSeatsString(DominoGameMode mode, TeamSize teamSize, int seats) {
  constexpr std::string_view NoSpecialLabel = "";  // the label is then just the number of seats
  if (mode != DominoGameMode::Classic) {
    return NoSpecialLabel;
  }
  if (teamSize == TeamSize::Duo && seats == 4) {
    return "2×2";
  }
  return teamSize == TeamSize::Solo && seats == 2 ? "1×1" : NoSpecialLabel;
}

std::string_view DominoSettings::GetSeatsString() const { return data::GetSeatsString(Mode, TeamSize, Seats); }

// The first end is tested first, so a double that matches gives Side1. For example, 2|5 at a 5
// gives SecondEnd, 6|6 at a 6 gives Side1, and 2|5 at a 3 gives None.
DominoTileConnectionId DominoTileSchema::GetCompatibleConnectionIndex(int parentValue) const {
  if (FirstEnd == parentValue) {
    return IsDouble() ? DominoTileConnectionId::Side1 : DominoTileConnectionId::FirstEnd;
  }
  return SecondEnd == parentValue ? DominoTileConnectionId::SecondEnd : DominoTileConnectionId::None;
}

int DominoTileSchema::GetValueOrSumByConnectionIndex(DominoTileConnectionId connection) const {
  switch (connection) {
    case DominoTileConnectionId::FirstEnd:
      return FirstEnd;
    case DominoTileConnectionId::SecondEnd:
      return SecondEnd;
    // None lands here too, so check for a match first. A side of 6|6 counts 12, but either of its
    // ends counts 6.
    default:  // the side of a double, where both ends count
      return Sum();
  }
}

const DominoTeamSchema* DominoRoomGameData::GetTeam(int teamNumber) const {
  auto found = std::ranges::find(Teams, teamNumber, &DominoTeamSchema::TeamNumber);
  // The pointer refers to an element of Teams and must not be kept after that vector changes.
  return found == Teams.end() ? nullptr : &*found;
}

}  // namespace data
