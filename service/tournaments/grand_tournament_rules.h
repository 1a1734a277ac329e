#pragma once

#include "data/tournaments.h"

namespace service {

/// Returns a bot's simulated points in the grand tournament at `progress` of the season (0 to 1).
std::int64_t SimulateGrandPoints(std::uint64_t seed, double progress);

/// A range of places in the grand tournament with the same rewards.
struct GrandGroup {
  std::string id;
  int lastPlace = 0;  // last place in the group
  std::string status;
  std::vector<data::ResourceData> rewards;
};

/// Returns the groups, best places first. Players behind the last group get nothing.
const std::vector<GrandGroup>& GrandGroups();
const GrandGroup* FindGrandGroup(int place);

}  // namespace service
