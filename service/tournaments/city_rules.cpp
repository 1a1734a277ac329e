#include "city_rules.h"

#include <algorithm>

namespace service {

namespace {

using enum data::QuarnGameMode;
using enum data::ThrowInMode;

/// `rewardFactor` is the average reward as a multiple of the bet. To be fair, it must be at least 1 divided by the
/// chance of winning all stages against equal opponents: 8 for three stages with two players, but less with more
/// players, because only the last one loses a stage.
std::vector<data::TournamentBet> MakeBets(int rewardFactor, std::initializer_list<int> amounts) {
  constexpr int RewardPercents[] = {50, 60, 70, 100, 120, 200};  // of the average reward; all are equally likely
  std::vector<data::TournamentBet> bets;
  for (int amount : amounts) {
    int averageReward = amount * rewardFactor;
    data::TournamentBet& bet = bets.emplace_back();
    bet.Bet = amount;
    for (int percent : RewardPercents) {
      bet.Rewards.push_back(averageReward * percent / 100);
    }
    bet.MinReward = bet.Rewards.front();
    bet.MaxReward = bet.Rewards.back();
    bet.PointsReward = 10 + 10 * static_cast<int>(bets.size());  // higher bets bring more points
  }
  return bets;
}

}  // namespace

const data::TournamentBet* CityRules::FindBet(std::int64_t bet) const {
  auto found = std::ranges::find(bets, bet, &data::TournamentBet::Bet);
  return found == bets.end() ? nullptr : &*found;
}

int CityRules::TierOf(int points) const {
  return static_cast<int>(
      std::ranges::count_if(trophies, [&](const TrophyRules& trophy) { return trophy.requiredPoints <= points; }));
}

int CityRules::NextTierOf(int points) const {
  int highestTier = static_cast<int>(trophies.size());
  return std::min(TierOf(points) + 1, highestTier);
}

const std::vector<CityRules>& AllCities() {
  static const std::vector<TrophyRules> Trophies = {{.requiredPoints = 50, .pointsMultiplier = 1.1},
                                                    {.requiredPoints = 200, .pointsMultiplier = 1.25},
                                                    {.requiredPoints = 600, .pointsMultiplier = 1.5}};
  static const std::vector<CityRules> Cities = {
      {.id = "rome",
       .game = {.Seats = 2, .DeckSize = 36, .Mode = Transferring, .ThrowInMode = Neighbours},
       .stages = 3,
       .bets = MakeBets(8, {100, 500, 1000, 5000}),
       .trophies = Trophies},
      {.id = "prague",
       .game = {.Seats = 2, .DeckSize = 24, .Mode = ThrowIn, .ThrowInMode = Neighbours},
       .stages = 2,
       .bets = MakeBets(4, {100, 250, 500, 1000}),
       .trophies = Trophies},
      {.id = "london",
       .game = {.Seats = 3, .DeckSize = 36, .Mode = ThrowIn, .ThrowInMode = All},
       .stages = 3,
       .bets = MakeBets(4, {250, 1000, 5000}),
       .trophies = Trophies},
      {.id = "istanbul",
       .game = {.Seats = 2, .DeckSize = 52, .Mode = Transferring, .ThrowInMode = Neighbours},
       .stages = 3,
       .bets = MakeBets(8, {500, 2500, 10000}),
       .trophies = Trophies},
      {.id = "kyoto",
       .game = {.Seats = 4, .DeckSize = 36, .Mode = Transferring, .ThrowInMode = All},
       .stages = 3,
       .bets = MakeBets(4, {1000, 5000, 25000}),
       .trophies = Trophies},
      {.id = "new_york",
       .game = {.Seats = 2, .DeckSize = 36, .Mode = ThrowIn, .ThrowInMode = Neighbours},
       .stages = 5,
       .bets = MakeBets(32, {1000, 10000, 50000}),
       .trophies = Trophies}};
  return Cities;
}

}  // namespace service
