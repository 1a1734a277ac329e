#pragma once

#include "data/leagues.h"

namespace service {

/// A range of places on a leaderboard. At the end of the season, all players in it get the same rewards and move to the
/// same league.
struct Zone {
  int firstPlace = 0;
  int lastPlace = 0;
  data::LeagueAction action = data::LeagueAction::Stay;
  std::vector<data::ResourceData> rewards{};
};

struct League {
  std::string id;  // the same as in the client's presets
  std::vector<Zone> zones;
  std::int64_t breakthroughScore = 0;  // score at which players are promoted immediately; 0 if there is none
  std::vector<data::ResourceData> breakthroughRewards{};

  /// Returns the index of the zone that contains `place`, or of the last zone if `place` is beyond it.
  std::size_t ZoneIndexOf(int place) const;
  const Zone& ZoneOf(int place) const { return zones[ZoneIndexOf(place)]; }
};

/// All leagues, from the lowest to the highest.
const std::vector<League>& AllLeagues();

inline constexpr int PartySize = 20;         // number of players who compete with each other
inline constexpr int MaxHumansPerParty = 5;  // the others are bots
inline constexpr int BoostMultiplier = 2;    // factor for league points while a boost is active

/// Returns the index of a league in AllLeagues(), or 0 (the lowest league) if it is unknown.
std::size_t LeagueIndex(const std::string& league);

/// Returns the league points for a win. They depend on the bet and on the number of players whom the winner has beaten.
inline std::int64_t WinPoints(std::int64_t playersBehind, std::int64_t betIndex) {
  return playersBehind * (10 + 5 * betIndex);
}

/// Simulates a bot's season, and returns the bot's points when `seasonProgress` (0 to 1) of the season has passed. The
/// points always stay below the score for immediate promotion. Like humans, bots play on a few evenings: some play
/// often, others hardly at all. The same seed always gives the same season, so the points only ever rise.
std::int64_t SimulateBotPoints(std::uint64_t seed, const League& league, double seasonProgress);

}  // namespace service
