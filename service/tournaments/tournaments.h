#pragma once

#include "city_rules.h"
#include "data/room_update.h"
#include "engine/core/random.h"
#include "service/accounts.h"

namespace service {

struct Service;

/// The tournaments: players choose a city, and must win several games ("stages") in a row there to complete a series.
/// The reward of a series is drawn at its start and paid at its end. Completed series also bring points for the city's
/// trophy.
class Tournaments {
 public:
  explicit Tournaments(Service& service);

  struct Series {
    const CityRules& city;
    data::SeriesProgress progress;
    int retries = 0;
  };

  // These throw ApiError if the city or series doesn't exist.
  static const CityRules& GetCity(const std::string& city);
  Series GetSeries(std::int64_t player, const std::string& city) const;

  /// Takes the bet and spins the wheel for the reward. Returns the reward, which is paid if the player wins all stages.
  int StartSeries(std::int64_t player, const std::string& cityId, std::int64_t bet);

  /// Records the result of a stage. Ends the series after the last stage, or if there are no retries left.
  data::StageStatus FinishStage(std::int64_t player, const std::string& city, data::PlayerGameResultType result);

  /// Returns an empty list if the stage is not lost, or if there are no retries left. VIPs get the first retry of a
  /// series for free, and other players can watch an ad for it.
  std::vector<data::RetryOption> GetRetryOptions(std::int64_t player, const Series& series) const;
  void Retry(std::int64_t player, const std::string& city, data::RetryType type);
  void EndSeries(std::int64_t player, const std::string& city);

  std::vector<data::City> GetCities(std::int64_t player) const;
  data::GetTrophiesResponse GetTrophies(std::int64_t player) const;

  /// Selects the trophy that other players see. If `city` is empty, deselects it.
  void SelectTrophy(std::int64_t player, const std::string& city);
  void DeselectTrophy(std::int64_t player);

 private:
  std::optional<Series> FindSeries(std::int64_t player, const CityRules& city) const;
  int CountPoints(std::int64_t player, const std::string& city) const;
  int PointsFor(std::int64_t player, const CityRules& city, const data::TournamentBet& bet) const;
  std::vector<data::TournamentBet> BetsFor(std::int64_t player, const CityRules& city) const;
  data::CityProgress GetProgress(std::int64_t player, const CityRules& city) const;
  data::Trophy TrophyOf(std::int64_t player, const CityRules& city) const;
  data::StageStatus LoseStage(std::int64_t player, Series series);
  void CompleteSeries(std::int64_t player, const Series& series);

  Service& _service;
  Database& _database;
  core::Random _random;
};

}  // namespace service
