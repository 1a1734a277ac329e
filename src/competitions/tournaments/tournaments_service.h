#pragma once

#include "client.h"
#include "data/tournaments.h"
#include "engine/core/scope.h"
#include "util/operation_result.h"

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

/// The cities that have tournaments, and the player's trophies.
class TournamentsService : public Service {
 public:
  void OnStart() override;

  // The results of the last successful load.
  const std::vector<data::City>& Cities() const { return _cities; }  // only those with a preset in the client
  const std::optional<data::GrandTournamentResponse>& GrandTournament() const { return _grandTournament; }
  const std::optional<std::vector<data::Trophy>>& Trophies() const { return _trophies; }

  /// Returns the player's trophy in a city, or an empty one if there is none.
  data::Trophy FindTrophy(const std::string& cityId) const;

  /// Loads the cities and the grand tournament. Retries until it succeeds.
  Task<OperationResult> GetTournaments(CancellationToken token = {});
  Task<> LoadTrophies(CancellationToken token = {});

  // These change the trophy shown next to the player's name, and update the profile if they succeed.
  Task<bool> SelectTrophy(std::string cityId);
  Task<bool> DeselectTrophy();

  /// Returns the ways to replay a lost stage, with their prices. Retries until it succeeds.
  Task<OperationResultOf<std::vector<data::RetryOption>>> GetRetryOptions(std::string cityId,
                                                                          CancellationToken token = {});
  Task<OperationResult> RetryStage(std::string cityId, data::RetryType option);

  Task<OperationResultOf<data::TournamentCityRecentPlayers>> GetCityRecentPlayers(std::string cityId, int count,
                                                                                  CancellationToken token = {});

 private:
  Inject<AppRuntimeConfig> _config;
  Inject<GameplayEvents> _events;
  Inject<SocialSocketActions> _social;
  Inject<DataPipe<data::PlayerProfileData>> _profilePipe;
  Inject<PresetsService> _presets;
  Inject<TournamentsServerMethods> _server;
  std::vector<data::City> _cities;
  std::optional<data::GrandTournamentResponse> _grandTournament;
  std::optional<std::vector<data::Trophy>> _trophies;
};

}  // namespace client
