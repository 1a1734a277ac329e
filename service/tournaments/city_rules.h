#pragma once

#include "data/tournaments.h"

namespace service {

/// How many points of a city bring a trophy, and what that is good for.
struct TrophyRules {
  int points = 0;
  double multiplier = 1;  // of all points that come later
};

/// What is played in a city, and for what.
struct CityRules {
  std::string id;  // as in the presets of the client
  data::CityGameSettings game;
  int stages = 0;  // that have to be won in a row
  std::vector<data::TournamentBet> bets;
  std::vector<TrophyRules> trophies;

  /// None for a stake that is not offered.
  const data::TournamentBet* FindBet(std::int64_t bet) const;

  /// The trophy that so many points are worth. 0 for none.
  int TierOf(int points) const;
  double MultiplierOf(int tier) const { return tier ? trophies[tier - 1].multiplier : 1; }
};

const std::vector<CityRules>& AllCities();

extern const int MostRetries;  // of lost stages, in a series

}  // namespace service
