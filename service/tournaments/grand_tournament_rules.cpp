/*
 * Simulates the points of bots and defines the reward groups by place. The simulation stores
 * nothing: it replays the whole season from the seed and counts the won series that have ended so
 * far.
 */
#include "grand_tournament_rules.h"

#include <algorithm>

#include "engine/core/random.h"

namespace service {

std::int64_t SimulateGrandTournamentPoints(std::uint64_t seed, double seasonProgress) {
  constexpr float MaxPoints = 3000;
  constexpr int SeriesCount = 60;
  core::Random random(seed);
  float skill = random.Number(0, 1);
  std::int64_t points = 0;
  // A skill of 0.5 gives 25 points per series and a win chance of 0.25, so about 15 wins and 375
  // points by the end of the season.
  auto pointsPerSeries = static_cast<std::int64_t>(MaxPoints / SeriesCount * skill);
  for (int i = 0; i < SeriesCount; ++i) {
    bool isWon = random.Number(0, 1) < skill * skill;
    if (isWon) {
      float endTime = random.Number(0, 1);  // as a fraction of the season; future series are drawn, too
      points += endTime <= seasonProgress ? pointsPerSeries : 0;
    }
  }
  return points;
}

const std::vector<GrandTournamentGroup>& GrandTournamentGroups() {
  using enum data::Currency;
  // Must stay sorted by last place, because the search takes the first group that reaches the
  // place: 6 skips gold and finds silver.
  static const std::vector<GrandTournamentGroup> Groups = {{"gold", 5, "legend", {{Chips, 50000}, {Tickets, 100}}},
                                                           {"silver", 20, "master", {{Chips, 20000}, {Tickets, 50}}},
                                                           {"bronze", 80, "expert", {{Chips, 5000}, {Tickets, 10}}}};
  return Groups;
}

const GrandTournamentGroup* FindGrandTournamentGroup(int place) {
  if (place == 0) {
    return nullptr;
  }
  const std::vector<GrandTournamentGroup>& groups = GrandTournamentGroups();
  auto found =
      std::ranges::find_if(groups, [&](const GrandTournamentGroup& group) { return place <= group.lastPlace; });
  return found == groups.end() ? nullptr : &*found;
}

}  // namespace service
