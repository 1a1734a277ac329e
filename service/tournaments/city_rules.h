#pragma once

#include "data/tournaments.h"

namespace service {

/// The points needed for a city's trophy, and the benefit of the trophy.
struct TrophyRules {
  int requiredPoints = 0;
  double pointsMultiplier = 1;  // applies to all points that the player earns afterwards
};

/// The game, the bets and the trophies of a city.
struct CityRules {
  std::string id;  // the same as in the client's presets
  data::CityGameSettings game;
  int stages = 0;  // number of stages to win in a row
  std::vector<data::TournamentBet> bets;
  std::vector<TrophyRules> trophies;

  /// Returns null if this bet is not available.
  const data::TournamentBet* FindBet(std::int64_t bet) const;

  /// Returns the tier of the trophy for this number of points, or 0 if there is none.
  int TierOf(int points) const;

  /// Returns the next tier that a player with this number of points can reach, or the highest tier if they have already
  /// reached it.
  int NextTierOf(int points) const;
  int PointsForNextTier(int points) const { return trophies[NextTierOf(points) - 1].requiredPoints; }
  double PointsMultiplierOf(int tier) const { return tier ? trophies[tier - 1].pointsMultiplier : 1; }
};

const std::vector<CityRules>& AllCities();

inline constexpr int MaxRetries = 3;  // how often lost stages can be repeated in a series

}  // namespace service
