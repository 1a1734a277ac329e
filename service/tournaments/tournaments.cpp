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
  _database.Run(R"(
    create table if not exists shown_trophies (
      player integer primary key references players on delete cascade,
      city text not null))");
}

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
  const data::TournamentBet* offer = city.FindBet(bet);
  if (!offer) {
    throw ApiError(Keys::TournamentBetNotAvailable);
  }
  int reward = offer->Rewards[_random.Integer(0, static_cast<int>(offer->Rewards.size()))];
  _database.Transaction([&] {
    if (FindSeries(player, city)) {
      throw ApiError(Keys::TournamentSeriesAlreadyStarted);
    }
    _service.accounts.AdjustBalance(player, data::Currency::Chips, -bet, data::ResourcesUpdateReason::GameBet);
    _database.Run("insert into series (player, city, bet, reward, points) values (?, ?, ?, ?, ?)", player, cityId, bet,
                  reward, PointsFor(player, city, *offer));
  });
  return reward;
}

data::StageStatus Tournaments::FinishStage(std::int64_t player, const std::string& city,
                                           data::PlayerGameResultType result) {
  using enum data::PlayerGameResultType;
  Series series = GetSeries(player, city);
  if (result == Draw || result == BetReturn || result == None) {
    return data::StageStatus::StageDraw;
  }
  if (result != Win && result != Finish) {
    series.progress.SeriesStageStatus = SeriesStageStatus::Defeated;
    if (GetRetryOptions(player, series).empty()) {
      EndSeries(player, city);
      return data::StageStatus::StageDefeatedWithoutOptions;
    }
    _database.Run("update series set status = ? where player = ? and city = ?",
                  static_cast<int>(SeriesStageStatus::Defeated), player, city);
    return data::StageStatus::StageDefeated;
  }
  if (series.progress.SeriesStage < series.city.stages) {
    _database.Run("update series set stage = stage + 1 where player = ? and city = ?", player, city);
    return data::StageStatus::StageWon;
  }
  CompleteSeries(player, series);
  return data::StageStatus::SeriesCompleted;
}

void Tournaments::CompleteSeries(std::int64_t player, const Series& series) {
  const CityRules& city = series.city;
  int oldPoints = CountPoints(player, city.id);
  int newPoints = oldPoints + series.progress.PointsReward;
  int tier = city.TierOf(newPoints);
  int targetTier = std::min(city.TierOf(oldPoints) + 1, static_cast<int>(city.trophies.size()));
  data::TournamentSeriesCompletedData message{.CityId = city.id,
                                              .SeriesProgress = city.stages,
                                              .MaxSeriesProgress = city.stages,
                                              .CityPoints = newPoints,
                                              .CityPointsDelta = series.progress.PointsReward,
                                              .CityPointsTarget = city.trophies[targetTier - 1].requiredPoints,
                                              .Reward = series.progress.BetReward};
  _database.Transaction([&] {
    EndSeries(player, city.id);
    _service.accounts.AdjustBalance(player, data::Currency::Chips, message.Reward,
                                    data::ResourcesUpdateReason::GameEnd);
    _database.Run("insert or replace into city_points values (?, ?, ?)", player, city.id, newPoints);
    _database.AfterCommit([&] {
      if (tier > city.TierOf(oldPoints)) {
        _service.social.Call(player, "Tournament_TrophyUnlocked",
                             data::TrophyUnlockedMessage{city.id, tier, city.MultiplierOf(tier)});
      }
      _service.social.Call(player, "Tournament_SeriesCompleted", message);
    });
    _service.grandTournament.AddPoints(player, series.progress.PointsReward);
  });
}

std::vector<data::RetryOption> Tournaments::GetRetryOptions(std::int64_t player, const Series& series) const {
  constexpr int Tickets = 5;
  if (series.progress.SeriesStageStatus != SeriesStageStatus::Defeated || series.retries >= MaxRetries) {
    return {};
  }
  std::vector<data::RetryOption> options = {{data::RetryType::AgainBet, series.progress.SelectedBet},
                                            {data::RetryType::Tickets, Tickets}};
  if (series.retries == 0) {
    options.push_back({_service.vips.IsVip(player) ? data::RetryType::Free : data::RetryType::Ads, {}});
  }
  return options;
}

void Tournaments::Retry(std::int64_t player, const std::string& city, data::RetryType type) {
  Series series = GetSeries(player, city);
  if (series.progress.SeriesStageStatus != SeriesStageStatus::Defeated) {
    throw ApiError(Keys::TournamentSeriesStageNotDefeated);
  }
  std::vector<data::RetryOption> options = GetRetryOptions(player, series);
  auto option = std::ranges::find(options, type, &data::RetryOption::Type);
  if (option == options.end()) {
    throw ApiError(Keys::TournamentRetryOptionNotAvailable);
  }
  _database.Transaction([&] {
    if (option->Amount) {
      _service.accounts.AdjustBalance(
          player, type == data::RetryType::Tickets ? data::Currency::Tickets : data::Currency::Chips, -*option->Amount,
          data::ResourcesUpdateReason::GameBet);
    }
    _database.Run("update series set status = 0, retries = retries + 1 where player = ? and city = ?", player, city);
  });
}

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
  double multiplier = city.MultiplierOf(city.TierOf(CountPoints(player, city.id)));
  return static_cast<int>(std::lround(bet.PointsReward * multiplier));
}

/// Excludes bets that would take nearly all of the player's chips, because the client preselects the highest affordable
/// one.
std::vector<data::TournamentBet> Tournaments::BetsFor(std::int64_t player, const CityRules& city) const {
  constexpr int MinSeries = 5;  // the player must be able to afford this many
  std::int64_t maxBet = _service.accounts.CountChips(player) / MinSeries;
  std::vector<data::TournamentBet> bets{city.bets.front()};
  std::copy_if(city.bets.begin() + 1, city.bets.end(), std::back_inserter(bets),
               [maxBet](const data::TournamentBet& bet) { return bet.Bet <= maxBet; });
  for (data::TournamentBet& bet : bets) {
    bet.PointsReward = PointsFor(player, city, bet);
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
    for (const TrophyRules& trophy : rules.trophies) {
      city.CityTrophyTiers.push_back({static_cast<int>(city.CityTrophyTiers.size()) + 1, trophy.multiplier});
    }
    int points = CountPoints(player, rules.id);
    int tier = rules.TierOf(points);
    int targetTier = std::min(tier + 1, static_cast<int>(rules.trophies.size()));
    city.CityProgress = {.CityPoints = points,
                         .CityPointsTarget = rules.trophies[targetTier - 1].requiredPoints,
                         .TrophyTier = targetTier,
                         .AchievedTrophyTier = tier ? std::optional(tier) : std::nullopt,
                         .SeriesStagesCount = rules.stages};
  }
  return cities;
}

data::Trophy Tournaments::TrophyOf(std::int64_t player, const CityRules& city) const {
  int tier = city.TierOf(CountPoints(player, city.id));
  return tier ? data::Trophy{city.id, tier, city.MultiplierOf(tier)} : data::Trophy{city.id, {}, {}};
}

data::GetTrophiesResponse Tournaments::GetTrophies(std::int64_t player) const {
  data::GetTrophiesResponse trophies;
  for (const CityRules& city : AllCities()) {
    trophies.Trophies.push_back(TrophyOf(player, city));
  }
  if (auto shownCityId = _database.Find<std::string>("select city from shown_trophies where player = ?", player)) {
    trophies.SelectedTrophy = TrophyOf(player, GetCity(*shownCityId));
  }
  return trophies;
}

void Tournaments::SelectTrophy(std::int64_t player, const std::string& city) {
  if (city.empty()) {
    if (!_database.Run("delete from shown_trophies where player = ?", player)) {
      throw ApiError(Keys::TournamentTrophyNotSelected);
    }
  } else if (!TrophyOf(player, GetCity(city)).TrophyTier) {
    throw ApiError(Keys::TournamentTrophyNotAvailable);
  } else {
    _database.Run("insert or replace into shown_trophies values (?, ?)", player, city);
  }
}

}  // namespace service
