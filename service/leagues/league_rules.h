#pragma once

#include "data/leagues.h"

namespace service {

/// The places of a party that end the season alike.
struct Zone {
  int first = 0;
  int last = 0;
  data::LeagueAction action = data::LeagueAction::Stay;
  std::vector<data::ResourceData> rewards{};
};

struct League {
  std::string id;  // as in the presets of the client
  std::vector<Zone> zones;
  std::int64_t breakthroughScore = 0;  // with which players rise at once; 0 for never
  std::vector<data::ResourceData> breakthroughRewards{};

  /// Those behind the last zone belong to it, too.
  const Zone& ZoneOf(int place) const;
};

/// From the lowest to the highest.
const std::vector<League>& AllLeagues();

inline constexpr int PartySize = 20;   // who compete with each other
inline constexpr int MostPeople = 5;   // of them; the others are made up
inline constexpr int PointsBoost = 2;  // times the usual points, for a while

/// The place of a league among all. The lowest for one that is unknown.
std::size_t IndexOf(const std::string& league);

/// The more players are behind somebody, and the higher the stake is among all, the more points that brings.
inline std::int64_t PointsOfVictory(std::int64_t playersBehind, std::int64_t stake) {
  return playersBehind * (10 + 5 * stake);
}

/// What somebody who is made up has earned, when so much of the season is over, from 0 to 1. Like people they play a
/// few evenings, some of them often and some hardly at all. A `player` has the same season each time one asks.
std::int64_t PointsOf(std::uint64_t player, const League& league, double share);

}  // namespace service
