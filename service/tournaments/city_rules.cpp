#include "city_rules.h"

#include <algorithm>

namespace service {

namespace {

using enum data::QuarnGameMode;
using enum data::ThrowInMode;

/// A series is won as often as a coin falls on the same side so many times. In the long run the wheel pays that back.
std::vector<data::TournamentBet> BetsFor(int stages, std::initializer_list<int> bets) {
  constexpr int SharesOfTen[] = {5, 6, 7, 10, 12, 20};
  std::vector<data::TournamentBet> offered;
  for (int bet : bets) {
    data::TournamentBet& offer = offered.emplace_back();
    offer.Bet = bet;
    for (int share : SharesOfTen) {
      offer.Rewards.push_back(bet * (1 << stages) * share / 10);
    }
    offer.MinReward = offer.Rewards.front();
    offer.MaxReward = offer.Rewards.back();
    offer.PointsReward = 10 + 10 * static_cast<int>(offered.size());
  }
  return offered;
}

}  // namespace

const data::TournamentBet* CityRules::FindBet(std::int64_t bet) const {
  auto found = std::ranges::find(bets, bet, &data::TournamentBet::Bet);
  return found == bets.end() ? nullptr : &*found;
}

int CityRules::TierOf(int points) const {
  return static_cast<int>(
      std::ranges::count_if(trophies, [&](const TrophyRules& trophy) { return trophy.points <= points; }));
}

const int MostRetries = 3;

const std::vector<CityRules>& AllCities() {
  static const std::vector<TrophyRules> Trophies = {{50, 1.1}, {200, 1.25}, {600, 1.5}};
  static const std::vector<CityRules> Cities = {
      {"rome", {2, 36, Transferring, Neighbours}, 3, BetsFor(3, {100, 500, 1000, 5000}), Trophies},
      {"prague", {2, 24, ThrowIn, Neighbours}, 2, BetsFor(2, {100, 250, 500, 1000}), Trophies},
      {"london", {3, 36, ThrowIn, All}, 3, BetsFor(2, {250, 1000, 5000}), Trophies},
      {"istanbul", {2, 52, Transferring, Neighbours}, 3, BetsFor(3, {500, 2500, 10000}), Trophies},
      {"kyoto", {4, 36, Transferring, All}, 3, BetsFor(2, {1000, 5000, 25000}), Trophies},
      {"new_york", {2, 36, ThrowIn, Neighbours}, 5, BetsFor(5, {1000, 10000, 50000}), Trophies}};
  return Cities;
}

}  // namespace service
