#pragma once

#include "data/tournaments.h"

namespace service {

/// Returns a bot's simulated points in the grand tournament when `seasonProgress` (0 to 1) of the season has passed.
/// The same seed always gives the same season, so the points only ever rise.
std::int64_t SimulateGrandTournamentPoints(std::uint64_t seed, double seasonProgress);

/// A range of places in the grand tournament with the same rewards.
struct GrandTournamentGroup {
  std::string id;
  int lastPlace = 0;
  std::string status;
  std::vector<data::ResourceData> rewards;
};

/// Returns the groups, best places first. Players behind the last group get nothing.
const std::vector<GrandTournamentGroup>& GrandTournamentGroups();

/// Returns null if the place is behind the last group, or if it is 0, which means that the player has no place.
const GrandTournamentGroup* FindGrandTournamentGroup(int place);

}  // namespace service
