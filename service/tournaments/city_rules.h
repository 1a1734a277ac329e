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

/// What somebody who is made up has earned in the grand tournament, when so much of its season is over, from 0 to 1.
std::int64_t GrandPointsOf(std::uint64_t player, double share);

/// The places of the grand tournament that end its season alike.
struct GrandGroup {
  std::string id;
  int last = 0;  // place
  std::string status;
  std::vector<data::ResourceData> rewards;
};

/// From the first place on. Those behind the last group get nothing.
const std::vector<GrandGroup>& GrandGroups();
const GrandGroup* GrandGroupOf(int place);

}  // namespace service
