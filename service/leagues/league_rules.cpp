#include "league_rules.h"

#include <algorithm>

#include "engine/core/random.h"

namespace service {

namespace {

using enum data::LeagueAction;

std::vector<data::ResourceData> MakeRewards(std::int64_t chips, std::int64_t tickets) {
  std::vector<data::ResourceData> rewards;
  if (chips) {
    rewards.push_back({data::Currency::Chips, chips});
  }
  if (tickets) {
    rewards.push_back({data::Currency::Tickets, tickets});
  }
  return rewards;
}

}  // namespace

const Zone& League::ZoneOf(int place) const {
  auto found = std::ranges::find_if(zones, [&](const Zone& zone) { return place <= zone.lastPlace; });
  return found == zones.end() ? zones.back() : *found;
}

const std::vector<League>& AllLeagues() {
  static const std::vector<League> Leagues = {
      {"bronze",
       {{1, 3, Rise, MakeRewards(2000, 5)}, {4, 7, Rise, MakeRewards(1000, 0)}, {8, PartySize, Stay}},
       1000,
       MakeRewards(1000, 3)},
      {"silver",
       {{1, 5, Rise, MakeRewards(5000, 10)}, {6, 14, Stay, MakeRewards(1000, 0)}, {15, PartySize, Fall}},
       3000,
       MakeRewards(2000, 5)},
      {"gold", {{1, 3, Stay, MakeRewards(20000, 25)}, {4, 12, Stay, MakeRewards(5000, 0)}, {13, PartySize, Fall}}}};
  return Leagues;
}

std::size_t LeagueIndex(const std::string& league) {
  const std::vector<League>& all = AllLeagues();
  auto found = std::ranges::find(all, league, &League::id);
  return found == all.end() ? 0 : found - all.begin();
}

std::int64_t SimulateBotPoints(std::uint64_t seed, const League& league, double progress) {
  constexpr float MaxEvenings = 14;
  constexpr float EveningFraction = 0.02f;  // as a fraction of the season
  core::Random random(seed);
  int evenings = 1 + static_cast<int>(random.Number(0, MaxEvenings));
  int pointsPerWin =
      10 * random.Integer(1, 4 + 3 * static_cast<int>(LeagueIndex(league.id)));  // for a win at the usual table
  std::int64_t points = 0;
  for (int i = 0; i < evenings; ++i) {
    float time = random.Number(0, 1 - EveningFraction);
    int games = random.Integer(1, 8);
    for (int game = 0; game < games; ++game) {
      time += EveningFraction / static_cast<float>(games);
      bool hasWon = random.Integer(0, 2);
      points += hasWon && time <= progress ? pointsPerWin : 0;
    }
  }
  return league.breakthroughScore ? std::min(points, league.breakthroughScore - pointsPerWin) : points;
}

}  // namespace service
