#include "grand_tournament_rules.h"

#include <algorithm>

#include "engine/core/random.h"

namespace service {

std::int64_t GrandPointsOf(std::uint64_t player, double share) {
  constexpr float Most = 3000;
  constexpr int Series = 60;
  core::Random random(player);
  float zeal = random.Number(0, 1);
  std::int64_t points = 0;
  for (int i = 0; i < Series; ++i) {  // few of them are won, and by few players
    bool isWon = random.Number(0, 1) < zeal * zeal;
    points += isWon && random.Number(0, 1) <= share ? static_cast<std::int64_t>(Most / Series * zeal) : 0;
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

const GrandGroup* GrandGroupOf(int place) {
  const std::vector<GrandGroup>& groups = GrandGroups();
  auto found = std::ranges::find_if(groups, [&](const GrandGroup& group) { return place <= group.last; });
  return place < 1 || found == groups.end() ? nullptr : &*found;
}

}  // namespace service
