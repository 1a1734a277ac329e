#include "league_rules.h"

#include <algorithm>

#include "engine/core/random.h"

namespace service {

namespace {

using enum data::LeagueAction;

std::vector<data::ResourceData> Rewards(std::int64_t chips, std::int64_t tickets) {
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
  auto found = std::ranges::find_if(zones, [&](const Zone& zone) { return place <= zone.last; });
  return found == zones.end() ? zones.back() : *found;
}

const std::vector<League>& AllLeagues() {
  static const std::vector<League> Leagues = {
      {"bronze",
       {{1, 3, Rise, Rewards(2000, 5)}, {4, 7, Rise, Rewards(1000, 0)}, {8, PartySize, Stay}},
       1000,
       Rewards(1000, 3)},
      {"silver",
       {{1, 5, Rise, Rewards(5000, 10)}, {6, 14, Stay, Rewards(1000, 0)}, {15, PartySize, Fall}},
       3000,
       Rewards(2000, 5)},
      {"gold", {{1, 3, Stay, Rewards(20000, 25)}, {4, 12, Stay, Rewards(5000, 0)}, {13, PartySize, Fall}}}};
  return Leagues;
}

std::size_t IndexOf(const std::string& league) {
  const std::vector<League>& all = AllLeagues();
  auto found = std::ranges::find(all, league, &League::id);
  return found == all.end() ? 0 : found - all.begin();
}

std::int64_t PointsOf(std::uint64_t player, const League& league, double share) {
  constexpr float MostEvenings = 14;
  constexpr float Evening = 0.02f;  // of the season
  core::Random random(player);
  int evenings = 1 + static_cast<int>(random.Number(0, MostEvenings));
  int prize = 10 * random.Integer(1, 4 + 3 * static_cast<int>(IndexOf(league.id)));  // at the usual table
  std::int64_t points = 0;
  for (int i = 0; i < evenings; ++i) {
    float time = random.Number(0, 1 - Evening);
    int games = random.Integer(1, 8);
    for (int game = 0; game < games; ++game) {
      time += Evening / static_cast<float>(games);
      bool hasWon = random.Integer(0, 2);
      points += hasWon && time <= share ? prize : 0;
    }
  }
  return league.breakthroughScore ? std::min(points, league.breakthroughScore - prize) : points;
}

}  // namespace service
