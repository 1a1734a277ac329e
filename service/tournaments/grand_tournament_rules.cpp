#include "grand_tournament_rules.h"

#include <algorithm>

#include "engine/core/random.h"

namespace service {

std::int64_t SimulateGrandPoints(std::uint64_t seed, double progress) {
  constexpr float MaxPoints = 3000;
  constexpr int SeriesCount = 60;
  core::Random random(seed);
  float skill = random.Number(0, 1);
  std::int64_t points = 0;
  for (int i = 0; i < SeriesCount; ++i) {  // skilled players win more of them and get more points for each
    bool isWon = random.Number(0, 1) < skill * skill;
    points += isWon && random.Number(0, 1) <= progress ? static_cast<std::int64_t>(MaxPoints / SeriesCount * skill) : 0;
  }
  return points;
}

const std::vector<GrandGroup>& GrandGroups() {
  using enum data::Currency;
  static const std::vector<GrandGroup> Groups = {{"gold", 5, "legend", {{Chips, 50000}, {Tickets, 100}}},
                                                 {"silver", 20, "master", {{Chips, 20000}, {Tickets, 50}}},
                                                 {"bronze", 80, "expert", {{Chips, 5000}, {Tickets, 10}}}};
  return Groups;
}

const GrandGroup* FindGrandGroup(int place) {
  const std::vector<GrandGroup>& groups = GrandGroups();
  auto found = std::ranges::find_if(groups, [&](const GrandGroup& group) { return place <= group.lastPlace; });
  return place < 1 || found == groups.end() ? nullptr : &*found;
}

}  // namespace service
