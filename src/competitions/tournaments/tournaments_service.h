#pragma once

#include "client.h"
#include "data/tournaments.h"
#include "engine/core/scope.h"
#include "util/operation_result.h"
#include "util/refresher.h"

namespace data {
struct PlayerProfileData;
}

namespace client {

class AppRuntimeConfig;
class GameplayEvents;
class PresetsService;
class SocialSocketActions;
class TournamentsServerMethods;
template <class Model>
class DataPipe;

/// Loads the cities that have tournaments, and manages the player's trophies and series.
class TournamentsService : public Service {
 public:
  TournamentsService();

  void OnStart() override;

  // These return the data that was last loaded.
  const std::vector<data::City>& Cities() const { return _cities; }  // only those for which the client has a preset
  const std::optional<data::GrandTournamentResponse>& GrandTournament() const { return _grandTournament; }
  const std::optional<std::vector<data::Trophy>>& Trophies() const { return _trophies; }

  /// Returns the player's trophy in a city, or an empty one if there is none.
  data::Trophy FindTrophy(const std::string& cityId) const;

  /// Loads the cities and the grand tournament.
  Task<OperationResult> GetTournaments();

  // These choose or remove the trophy that is shown next to the player's name. They return true if the server accepts
  // the change.
  Task<bool> SelectTrophy(std::string cityId);
  Task<bool> DeselectTrophy();

  /// Returns the player's options for replaying a lost stage, with their prices. Retries until the request succeeds.
  Task<std::vector<data::RetryOption>> GetRetryOptions(std::string cityId, CancellationToken token = {});
  Task<OperationResult> RetryStage(std::string cityId, data::RetryType option);

  Task<OperationResultOf<data::TournamentCityRecentPlayers>> GetCityRecentPlayers(std::string cityId, int count,
                                                                                  CancellationToken token = {});

 private:
  Inject<AppRuntimeConfig> _config;
  Inject<GameplayEvents> _events;
  Inject<SocialSocketActions> _social;
  Inject<DataPipe<data::PlayerProfileData>> _profileUpdates;
  Inject<PresetsService> _presets;
  Inject<TournamentsServerMethods> _server;
  std::vector<data::City> _cities;
  std::optional<data::GrandTournamentResponse> _grandTournament;
  std::optional<std::vector<data::Trophy>> _trophies;
  Refresher _trophiesRefresher;
};

}  // namespace client
