/*
 * Defines the leagues with their zones and rewards, and computes the points of bots. The league
 * table is built once and its order is the ranking, so an index into it also serves as the
 * league's level. Bot points aren't stored anywhere here, but replayed from a seed on each call.
 */
#include "league_rules.h"

#include <algorithm>

#include "engine/core/random.h"

namespace service {

namespace {

using enum data::LeagueAction;

std::vector<data::ResourceData> ChipsAndTickets(std::int64_t chips, std::int64_t tickets) {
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

// Relies on zones being sorted by place. In the bronze league, place 4 is beyond the first zone
// (up to 3) but within the second (up to 7), so the index is 1.
std::size_t League::ZoneIndexOf(int place) const {
  auto found = std::ranges::find_if(zones, [&](const Zone& zone) { return place <= zone.lastPlace; });
  return found == zones.end() ? zones.size() - 1 : found - zones.begin();
}

const std::vector<League>& AllLeagues() {
  // The lowest league must have no Fall zone, and the highest neither a Rise zone nor a
  // breakthrough score, because callers step to the neighbouring league without a bounds check.
  static const std::vector<League> Leagues = {
      {.id = "bronze",
       .zones = {{1, 3, Rise, ChipsAndTickets(2000, 5)}, {4, 7, Rise, ChipsAndTickets(1000, 0)}, {8, PartySize, Stay}},
       .breakthroughScore = 1000,
       .breakthroughRewards = ChipsAndTickets(1000, 3)},
      {.id = "silver",
       .zones = {{1, 5, Rise, ChipsAndTickets(5000, 10)},
                 {6, 14, Stay, ChipsAndTickets(1000, 0)},
                 {15, PartySize, Fall}},
       .breakthroughScore = 3000,
       .breakthroughRewards = ChipsAndTickets(2000, 5)},
      {.id = "gold",
       .zones = {
           {1, 3, Stay, ChipsAndTickets(20000, 25)}, {4, 12, Stay, ChipsAndTickets(5000, 0)}, {13, PartySize, Fall}}}};
  return Leagues;
}

std::size_t LeagueIndex(const std::string& league) {
  const std::vector<League>& all = AllLeagues();
  auto found = std::ranges::find(all, league, &League::id);
  return found == all.end() ? 0 : found - all.begin();
}

std::int64_t SimulateBotPoints(std::uint64_t seed, const League& league, double seasonProgress) {
  constexpr float MaxEvenings = 14;
  constexpr float EveningLength = 0.02F;  // as a fraction of the season; about three hours of a week
  core::Random random(seed);
  int eveningCount = 1 + static_cast<int>(random.Number(0, MaxEvenings));
  int leagueIndex = static_cast<int>(LeagueIndex(league.id));
  int maxBetLevel = 3 + 3 * leagueIndex;  // bots in higher leagues play for higher bets
  int pointsPerWin = 10 * random.Integer(1, maxBetLevel + 1);
  std::int64_t points = 0;
  for (int evening = 0; evening < eveningCount; ++evening) {
    float eveningStart = random.Number(0, 1 - EveningLength);
    int gameCount = random.Integer(1, 8);
    float gameEnd = eveningStart;
    for (int game = 0; game < gameCount; ++game) {
      // Games split the evening evenly: with 4 games, one ends every 0.005 of the season.
      gameEnd += EveningLength / static_cast<float>(gameCount);
      bool hasWon = random.Integer(0, 2) == 1;
      bool hasEnded = gameEnd <= seasonProgress;  // future games are drawn as well, so that past ones never change
      if (hasWon && hasEnded) {
        points += pointsPerWin;
      }
    }
  }
  if (league.breakthroughScore == 0) {
    return points;
  }
  // Capped one win below the threshold: with 30 points per win, a bronze bot stops at 1000 - 30 =
  // 970.
  return std::min(points, league.breakthroughScore - pointsPerWin);  // because bots are never promoted
}

}  // namespace service
