#include "city_rules.h"

#include <algorithm>

#include "engine/core/random.h"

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

std::int64_t GrandPointsOf(std::uint64_t player, double share) {
  constexpr float Most = 3000;
  constexpr int Series = 60;
  core::Random random(player);
  float zeal = random.Number(0, 1);
  std::int64_t points = 0;
  for (int i = 0; i < Series; ++i) {  // few of them are won, and by few players
    bool isWon = random.Number(0, 1) < zeal * zeal;
    points += isWon && random.Number(0, 1) <= share ? static_cast<std::int64_t>(Most / Series * zeal) : 0;
  }
  return points;
}

const std::vector<GrandGroup>& GrandGroups() {
  using enum data::Currency;
  static const std::vector<GrandGroup> Groups = {{"gold", 5, "legend", {{Chips, 50000}, {Tickets, 100}}},
                                                 {"silver", 20, "master", {{Chips, 20000}, {Tickets, 50}}},
                                                 {"bronze", 80, "expert", {{Chips, 5000}, {Tickets, 10}}}};
  return Groups;
}

const GrandGroup* GrandGroupOf(int place) {
  const std::vector<GrandGroup>& groups = GrandGroups();
  auto found = std::ranges::find_if(groups, [&](const GrandGroup& group) { return place <= group.last; });
  return place < 1 || found == groups.end() ? nullptr : &*found;
}

}  // namespace service
