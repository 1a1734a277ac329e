#include "city_rules.h"

#include <algorithm>

namespace service {

namespace {

using enum data::QuarnGameMode;
using enum data::ThrowInMode;

/// Returns bets with fair rewards: with a 50 % chance to win each stage, a series pays back the bet on average.
std::vector<data::TournamentBet> MakeBets(int stages, std::initializer_list<int> bets) {
  constexpr int RewardTenths[] = {5, 6, 7, 10, 12, 20};
  std::vector<data::TournamentBet> tournamentBets;
  for (int bet : bets) {
    data::TournamentBet& offer = tournamentBets.emplace_back();
    offer.Bet = bet;
    for (int rewardTenths : RewardTenths) {
      offer.Rewards.push_back(bet * (1 << stages) * rewardTenths / 10);
    }
    offer.MinReward = offer.Rewards.front();
    offer.MaxReward = offer.Rewards.back();
    offer.PointsReward = 10 + 10 * static_cast<int>(tournamentBets.size());
  }
  return tournamentBets;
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

const int MaxRetries = 3;

const std::vector<CityRules>& AllCities() {
  static const std::vector<TrophyRules> Trophies = {{50, 1.1}, {200, 1.25}, {600, 1.5}};
  static const std::vector<CityRules> Cities = {
      {"rome", {2, 36, Transferring, Neighbours}, 3, MakeBets(3, {100, 500, 1000, 5000}), Trophies},
      {"prague", {2, 24, ThrowIn, Neighbours}, 2, MakeBets(2, {100, 250, 500, 1000}), Trophies},
      {"london", {3, 36, ThrowIn, All}, 3, MakeBets(2, {250, 1000, 5000}), Trophies},
      {"istanbul", {2, 52, Transferring, Neighbours}, 3, MakeBets(3, {500, 2500, 10000}), Trophies},
      {"kyoto", {4, 36, Transferring, All}, 3, MakeBets(2, {1000, 5000, 25000}), Trophies},
      {"new_york", {2, 36, ThrowIn, Neighbours}, 5, MakeBets(5, {1000, 10000, 50000}), Trophies}};
  return Cities;
}

}  // namespace service
