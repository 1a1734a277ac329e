/*
 * Runs city tournaments on three SQLite tables: running series, points per city and the trophy a
 * player shows. StartSeries takes the bet and creates a series row, which FinishStage then moves
 * on: a win raises the stage, a draw changes nothing, and a loss marks the row as defeated until
 * Retry reopens it. The row is deleted when the last stage is won, when no retry is left, or
 * through EndSeries. Completing a series pays the reward drawn at its start and adds city points.
 * Trophy tiers are not stored but computed from those points whenever they are needed.
 */
#include "tournaments.h"

#include <algorithm>
#include <cmath>

#include "service/service.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

using data::SeriesStageStatus;

}  // namespace

Tournaments::Tournaments(Service& service) : _service(service), _database(service.database) {
  // The key allows one series per player and city, so a player can have series in several cities
  // at once. StartSeries leaves out stage, status and retries and relies on these defaults.
  _database.Run(R"(
    create table if not exists series (
      player integer not null references players on delete cascade,
      city text not null,
      bet integer not null,
      reward integer not null,
      points integer not null,
      stage integer not null default 1,
      status integer not null default 0,
      retries integer not null default 0,
      primary key (player, city)) without rowid)");
  _database.Run(R"(
    create table if not exists city_points (
      player integer not null references players on delete cascade,
      city text not null,
      points integer not null,
      primary key (player, city)) without rowid)");
  // With the player alone as the key, there is at most one shown trophy. The inserts into this
  // table and city_points name no columns, so they depend on the column order.
  _database.Run(R"(
    create table if not exists shown_trophies (
      player integer primary key references players on delete cascade,
      city text not null))");
}

// The result refers to an element of AllCities(), and a Series keeps that reference, so the list
// must outlive it.
const CityRules& Tournaments::GetCity(const std::string& city) {
  auto found = std::ranges::find(AllCities(), city, &CityRules::id);
  if (found == AllCities().end()) {
    throw ApiError(Keys::TournamentCityDoesNotExist);
  }
  return *found;
}

// Series

std::optional<Tournaments::Series> Tournaments::FindSeries(std::int64_t player, const CityRules& city) const {
  auto found = _database.Get<int, int, int, int, int, int>(
      "select bet, reward, points, stage, status, retries from series where player = ? and city = ?", player, city.id);
  if (found.empty()) {
    return {};
  }
  auto [bet, reward, points, stage, status, retries] = found.front();
  // The status is stored as the number of its enumerator, so renumbering SeriesStageStatus would
  // change the meaning of existing rows.
  return Series{city, {bet, reward, points, stage, static_cast<SeriesStageStatus>(status)}, retries};
}

Tournaments::Series Tournaments::GetSeries(std::int64_t player, const std::string& city) const {
  std::optional<Series> series = FindSeries(player, GetCity(city));
  if (!series) {
    throw ApiError(Keys::TournamentSeriesNotStarted);
  }
  return *series;
}

int Tournaments::StartSeries(std::int64_t player, const std::string& cityId, std::int64_t bet) {
  const CityRules& city = GetCity(cityId);
  // The limit from BetsFor only shapes the offer and is not applied here.
  const data::TournamentBet* betRules = city.FindBet(bet);
  if (!betRules) {
    throw ApiError(Keys::TournamentBetNotAvailable);
  }
  int reward = betRules->Rewards[_random.Integer(0, static_cast<int>(betRules->Rewards.size()))];
  // The check, the payment and the insert share a transaction, so that no bet is taken without a
  // series being created. The points are fixed now, including the current trophy bonus.
  _database.Transaction([&] {
    if (FindSeries(player, city)) {
      throw ApiError(Keys::TournamentSeriesAlreadyStarted);
    }
    _service.accounts.AdjustBalance(player, data::Currency::Chips, -bet, data::ResourcesUpdateReason::GameBet);
    _database.Run("insert into series (player, city, bet, reward, points) values (?, ?, ?, ?, ?)", player, cityId, bet,
                  reward, PointsFor(player, city, *betRules));
  });
  return reward;
}

data::StageStatus Tournaments::FinishStage(std::int64_t player, const std::string& city,
                                           data::PlayerGameResultType result) {
  using enum data::PlayerGameResultType;
  Series series = GetSeries(player, city);
  // A draw leaves the row untouched, so the same stage is played again.
  if (result == Draw) {
    return data::StageStatus::StageDraw;
  }
  bool isWon = result == Win || result == Finish;
  if (!isWon) {
    return LoseStage(player, series);
  }
  // Stages count from 1. With three stages, wins at 1 and 2 lead to 2 and 3, and a win at 3
  // completes the series.
  bool isLastStage = series.progress.SeriesStage >= series.city.stages;
  if (isLastStage) {
    CompleteSeries(player, series);
    return data::StageStatus::SeriesCompleted;
  }
  // The retries used so far are kept, because their limit applies to the whole series.
  _database.Run("update series set stage = stage + 1 where player = ? and city = ?", player, city);
  return data::StageStatus::StageWon;
}

// Changes the status in its own copy first, and in the database only if a retry is possible.
// Otherwise the row is deleted, and the bet is lost.
data::StageStatus Tournaments::LoseStage(std::int64_t player, Series series) {
  series.progress.SeriesStageStatus = SeriesStageStatus::Defeated;  // required by GetRetryOptions
  bool canRetry = !GetRetryOptions(player, series).empty();
  if (!canRetry) {
    EndSeries(player, series.city.id);
    return data::StageStatus::StageDefeatedWithoutOptions;
  }
  _database.Run("update series set status = ? where player = ? and city = ?",
                static_cast<int>(SeriesStageStatus::Defeated), player, series.city.id);
  return data::StageStatus::StageDefeated;
}

void Tournaments::CompleteSeries(std::int64_t player, const Series& series) {
  const CityRules& city = series.city;
  int oldPoints = CountPoints(player, city.id);
  // City points stop at what the last trophy requires. If that is 100, a player with 90 points who
  // wins 20 ends at 100, with a delta of 10. An old total of 120 is lowered to 100, with a delta
  // of 0.
  int newPoints = std::min(oldPoints + series.progress.PointsReward, city.trophies.back().requiredPoints);
  int tier = city.TierOf(newPoints);
  bool hasNewTrophy = tier > city.TierOf(oldPoints);
  // Determined by the old points, because clients show how this series brings the player closer to that trophy.
  int pointsTarget = city.PointsForNextTier(oldPoints);
  data::TournamentSeriesCompletedData message{.CityId = city.id,
                                              .SeriesProgress = city.stages,
                                              .MaxSeriesProgress = city.stages,
                                              .CityPoints = newPoints,
                                              // Older databases can contain more points than the last trophy needs.
                                              .CityPointsDelta = std::max(newPoints - oldPoints, 0),
                                              .CityPointsTarget = pointsTarget,
                                              .Reward = series.progress.BetReward};
  _database.Transaction([&] {
    // Comes before the payment because it throws if the row is already gone, so one series cannot
    // be paid twice.
    EndSeries(player, city.id);
    _service.accounts.AdjustBalance(player, data::Currency::Chips, message.Reward,
                                    data::ResourcesUpdateReason::GameEnd);
    _database.Run("insert or replace into city_points values (?, ?, ?)", player, city.id, newPoints);
    if (hasNewTrophy) {  // appears beside the player's name, unless they have selected another one
      _database.Run("insert or ignore into shown_trophies values (?, ?)", player, city.id);
    }
    // Clients are told only after the commit, so they never hear of a reward that was rolled back.
    // The local values are copied because the callback runs later; `city` refers to the lasting
    // rules.
    _database.AfterCommit([this, player, &city, message, tier, hasNewTrophy] {
      if (hasNewTrophy) {
        _service.social.Call(player, "Tournament_TrophyUnlocked",
                             data::TrophyUnlockedMessage{city.id, tier, city.PointsMultiplierOf(tier)});
      }
      _service.social.Call(player, "Tournament_SeriesCompleted", message);
    });
    // The grand tournament gets the full points of the series, even if the city points were
    // capped.
    _service.grandTournament.AddPoints(player, series.progress.PointsReward);
  });
}

std::vector<data::RetryOption> Tournaments::GetRetryOptions(std::int64_t player, const Series& series) const {
  constexpr int PriceInTickets = 5;
  bool isLost = series.progress.SeriesStageStatus == SeriesStageStatus::Defeated;
  if (!isLost || series.retries >= MaxRetries) {
    return {};
  }
  std::vector<data::RetryOption> options = {{data::RetryType::AgainBet, series.progress.SelectedBet},
                                            {data::RetryType::Tickets, PriceInTickets}};
  bool isFirstRetry = series.retries == 0;
  if (isFirstRetry) {
    // Neither of these options has an amount, which tells Retry to charge nothing.
    options.push_back({.Type = _service.vips.IsVip(player) ? data::RetryType::Free : data::RetryType::Ads});
  }
  return options;
}

void Tournaments::Retry(std::int64_t player, const std::string& city, data::RetryType type) {
  Series series = GetSeries(player, city);
  if (series.progress.SeriesStageStatus != SeriesStageStatus::Defeated) {
    throw ApiError(Keys::TournamentSeriesStageNotDefeated);
  }
  // The options are computed anew, so an earlier offer can be refused, such as an ad for a player
  // who has become a VIP since.
  std::vector<data::RetryOption> options = GetRetryOptions(player, series);
  auto option = std::ranges::find(options, type, &data::RetryOption::Type);
  if (option == options.end()) {
    throw ApiError(Keys::TournamentRetryOptionNotAvailable);
  }
  _database.Transaction([&] {
    if (option->Amount) {
      auto currency = type == data::RetryType::Tickets ? data::Currency::Tickets : data::Currency::Chips;
      _service.accounts.AdjustBalance(player, currency, -*option->Amount, data::ResourcesUpdateReason::GameBet);
    }
    // The stage stays the same, so the player repeats the one they lost. Raising `retries` also
    // rules out another free or ad retry in this series.
    _database.Run("update series set status = ?, retries = retries + 1 where player = ? and city = ?",
                  static_cast<int>(SeriesStageStatus::NotStarted), player, city);
  });
}

// Neither refunds the bet nor pays the reward; CompleteSeries does the latter itself.
void Tournaments::EndSeries(std::int64_t player, const std::string& city) {
  if (!_database.Run("delete from series where player = ? and city = ?", player, city)) {
    throw ApiError(Keys::TournamentSeriesNotStarted);
  }
}

// Cities and trophies

int Tournaments::CountPoints(std::int64_t player, const std::string& city) const {
  return _database.Find<int>("select points from city_points where player = ? and city = ?", player, city).value_or(0);
}

/// Returns the points for a series, including the bonus for the player's trophy in this city.
int Tournaments::PointsFor(std::int64_t player, const CityRules& city, const data::TournamentBet& bet) const {
  double multiplier = city.PointsMultiplierOf(city.TierOf(CountPoints(player, city.id)));
  // Rounds to the nearest integer, and halves upwards: 15 points with a multiplier of 1.5 are
  // 22.5, which becomes 23.
  return static_cast<int>(std::lround(bet.PointsReward * multiplier));
}

/// Returns the bets that cost at most a fifth of the player's chips. Otherwise, the client might preselect a bet that
/// costs nearly all of them. The lowest bet is always available.
std::vector<data::TournamentBet> Tournaments::BetsFor(std::int64_t player, const CityRules& city) const {
  constexpr int MinAffordableSeries = 5;
  // The division rounds down: 999 chips allow bets up to 199, so a bet of 200 needs 1000 chips.
  std::int64_t maxBet = _service.accounts.CountChips(player) / MinAffordableSeries;
  std::vector<data::TournamentBet> bets;
  for (const data::TournamentBet& bet : city.bets) {
    // The first bet is taken as the lowest, so the rules must list the bets in ascending order.
    bool isLowest = bets.empty();
    if (isLowest || bet.Bet <= maxBet) {
      bets.push_back(bet);
      // Changes only the copy. StartSeries applies the bonus to the bet from the rules, so it is
      // not counted twice.
      bets.back().PointsReward = PointsFor(player, city, bet);
    }
  }
  return bets;
}

std::vector<data::City> Tournaments::GetCities(std::int64_t player) const {
  std::vector<data::City> cities;
  for (const CityRules& rules : AllCities()) {
    data::City& city = cities.emplace_back();
    city.CityId = rules.id;
    city.GameSettings = rules.game;
    city.AvailableBets = BetsFor(player, rules);
    if (std::optional<Series> series = FindSeries(player, rules)) {
      city.SeriesProgress = series->progress;
    }
    // Tiers are numbered from 1 in the order of the trophies, because tier 0 means that none has
    // been earned.
    int tier = 1;
    for (const TrophyRules& trophy : rules.trophies) {
      city.CityTrophyTiers.push_back({tier, trophy.pointsMultiplier});
      ++tier;
    }
    city.CityProgress = GetProgress(player, rules);
  }
  return cities;
}

data::CityProgress Tournaments::GetProgress(std::int64_t player, const CityRules& city) const {
  int points = CountPoints(player, city.id);
  int tier = city.TierOf(points);
  return {.CityPoints = points,
          .CityPointsTarget = city.PointsForNextTier(points),
          .TrophyTier = city.NextTierOf(points),
          .AchievedTrophyTier = tier > 0 ? std::optional(tier) : std::nullopt,
          .SeriesStagesCount = city.stages};
}

// Leaves TrophyTier unset if the player has not earned a trophy here, which SelectTrophy relies
// on.
data::Trophy Tournaments::TrophyOf(std::int64_t player, const CityRules& city) const {
  data::Trophy trophy{.CityId = city.id};
  int tier = city.TierOf(CountPoints(player, city.id));
  if (tier > 0) {
    trophy.TrophyTier = tier;
    trophy.CityPointsRewardMultiplier = city.PointsMultiplierOf(tier);
  }
  return trophy;
}

data::GetTrophiesResponse Tournaments::GetTrophies(std::int64_t player) const {
  data::GetTrophiesResponse trophies;
  auto shownCityId = _database.Find<std::string>("select city from shown_trophies where player = ?", player);
  for (const CityRules& city : AllCities()) {
    trophies.Trophies.push_back(TrophyOf(player, city));
    // If no trophy is shown, the optional is empty and equals no city.
    if (city.id == shownCityId) {
      trophies.SelectedTrophy = trophies.Trophies.back();
    }
  }
  return trophies;
}

void Tournaments::SelectTrophy(std::int64_t player, const std::string& city) {
  if (city.empty()) {
    DeselectTrophy(player);
    return;
  }
  bool hasTrophy = TrophyOf(player, GetCity(city)).TrophyTier.has_value();
  if (!hasTrophy) {
    throw ApiError(Keys::TournamentTrophyNotAvailable);
  }
  // Replaces an earlier choice, whereas the insert in CompleteSeries keeps it.
  _database.Run("insert or replace into shown_trophies values (?, ?)", player, city);
}

// Once the row is gone, the next new trophy tier is shown automatically again, because
// CompleteSeries finds no earlier choice.
void Tournaments::DeselectTrophy(std::int64_t player) {
  bool wasSelected = _database.Run("delete from shown_trophies where player = ?", player) > 0;
  if (!wasSelected) {
    throw ApiError(Keys::TournamentTrophyNotSelected);
  }
}

}  // namespace service
