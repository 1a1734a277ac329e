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

/// Knows the cities that play tournaments, and the trophies of the player.
class TournamentsService : public Service {
 public:
  void OnStart() override;

  // As they were when they were last loaded.
  const std::vector<data::City>& Cities() const { return _cities; }  // of which the client knows how they look
  const std::optional<data::GrandTournamentResponse>& GrandTournament() const { return _grandTournament; }
  const std::optional<std::vector<data::Trophy>>& Trophies() const { return _trophies; }

  /// Loads the cities, trying until that works.
  Task<OperationResult> GetTournaments(CancellationToken token = {});
  Task<> LoadTrophies(CancellationToken token = {});

  // Change which trophy everybody sees. The profile tells when that has happened.
  Task<bool> SelectTrophy(std::string cityId);
  Task<bool> DeselectTrophy();

  /// What it costs to play a lost stage again. Tries until that is known.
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
