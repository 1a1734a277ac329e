#pragma once

#include "data/tournaments.h"

namespace service {

/// What somebody who is made up has earned in the grand tournament, when so much of its season is over, from 0 to 1.
std::int64_t GrandPointsOf(std::uint64_t player, double share);

/// The places of the grand tournament that end its season alike.
struct GrandGroup {
  std::string id;
  int last = 0;  // place
  std::string status;
  std::vector<data::ResourceData> rewards;
};

/// From the first place on. Those behind the last group get nothing.
const std::vector<GrandGroup>& GrandGroups();
const GrandGroup* GrandGroupOf(int place);

}  // namespace service
