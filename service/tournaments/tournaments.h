#pragma once

#include "city_rules.h"
#include "data/room_update.h"
#include "engine/core/random.h"
#include "service/accounts.h"

namespace service {

struct Service;

/// The series that players play in the cities, and the trophies that these bring. A series has its prize from the
/// beginning, and pays it once.
class Tournaments {
 public:
  explicit Tournaments(Service& service);

  struct Series {
    const CityRules& city;
    data::SeriesProgress progress;
    int retries = 0;
  };

  // These refuse what there is not.
  static const CityRules& GetCity(const std::string& city);
  Series GetSeries(std::int64_t player, const std::string& city) const;

  /// Takes the stake and turns the wheel.
  int Begin(std::int64_t player, const std::string& city, std::int64_t bet);

  /// A stage has come to its end. The last one ends the series.
  data::StageStatus FinishStage(std::int64_t player, const std::string& city, data::PlayerGameResultType result);

  /// None if the stage is not lost, or has been lost too often. The first one of a series costs an ad, or nothing for a
  /// VIP.
  std::vector<data::RetryOption> GetRetryOptions(std::int64_t player, const Series& series) const;
  void Retry(std::int64_t player, const std::string& city, data::RetryType type);
  void GiveUp(std::int64_t player, const std::string& city);

  std::vector<data::City> GetCities(std::int64_t player) const;
  data::GetTrophiesResponse GetTrophies(std::int64_t player) const;
  void SelectTrophy(std::int64_t player, const std::string& city);  // none for an empty text

 private:
  std::optional<Series> FindSeries(std::int64_t player, const CityRules& city) const;
  int CountPoints(std::int64_t player, const std::string& city) const;
  int PointsFor(std::int64_t player, const CityRules& city, const data::TournamentBet& bet) const;
  std::vector<data::TournamentBet> BetsFor(std::int64_t player, const CityRules& city) const;
  data::Trophy TrophyOf(std::int64_t player, const CityRules& city) const;
  void Complete(std::int64_t player, const Series& series);

  Service& _service;
  Database& _database;
  core::Random _random;
};

}  // namespace service
