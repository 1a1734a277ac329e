#include "tournaments_service.h"

#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/tournaments_server_methods.h"
#include "runtime/app_runtime_config.h"
#include "runtime/gameplay_events.h"
#include "services/configs/presets_service.h"
#include "util/data_pipe.h"
#include "util/task_helper.h"

namespace client {

namespace {

constexpr double SecondsBetweenTournamentTries = 1;

}  // namespace

void TournamentsService::OnStart() {
  if (_config->Environment().Game == Game::Quarn) {  // Domino has no trophies
    _events->LobbyOpened.Add(this, [this] { return LoadTrophies(); });
    _social->NewsMissed.Add(this, [this] { return LoadTrophies(); });
  }
}

Task<OperationResult> TournamentsService::GetTournaments(CancellationToken token) {
  auto answer = co_await AskUntilSuccess<data::GetTournamentsResponse>(
      *this, SecondsBetweenTournamentTries, token, [this, token] { return _server->GetTournaments(token); });
  if (answer.Success()) {
    _cities = std::move(answer.Item.Cities);
    std::erase_if(_cities, [this](const data::City& city) {
      return !_presets->TournamentPresets.GetCityPresetOrDefault(city.CityId);
    });
    _grandTournament = std::move(answer.Item.GrandTournament);
  }
  co_return ToOperationResult(static_cast<const RequestResult&>(answer));
}

Task<> TournamentsService::LoadTrophies(CancellationToken token) {
  auto answer = co_await _server->GetTrophies(token);
  if (answer.Success()) {
    _trophies = std::move(answer.Item.Trophies);
    _profilePipe->AcceptData(answer.Item.SelectedTrophy.value_or(data::Trophy()));
  }
}

Task<bool> TournamentsService::SelectTrophy(std::string cityId) {
  RequestResult answer = co_await _server->SelectTrophy(cityId);
  if (answer.Success()) {
    const std::vector<data::Trophy> trophies = _trophies.value_or(std::vector<data::Trophy>());
    auto selected = std::ranges::find(trophies, cityId, &data::Trophy::CityId);
    _profilePipe->AcceptData(selected == trophies.end() ? data::Trophy() : *selected);
  }
  co_return answer.Success();
}

Task<bool> TournamentsService::DeselectTrophy() {
  RequestResult answer = co_await _server->DeselectTrophy();
  if (answer.Success()) {
    _profilePipe->AcceptData(data::Trophy());
  }
  co_return answer.Success();
}

Task<OperationResultOf<std::vector<data::RetryOption>>> TournamentsService::GetRetryOptions(std::string cityId,
                                                                                            CancellationToken token) {
  auto answer = co_await AskUntilSuccess<data::RetryStageOptions>(
      *this, SecondsBetweenTournamentTries, token,
      [this, cityId, token] { return _server->GetRetryOptions(cityId, token); });
  co_return {ToOperationResult(static_cast<const RequestResult&>(answer)), std::move(answer.Item.Options)};
}

Task<OperationResult> TournamentsService::RetryStage(std::string cityId, data::RetryType option) {
  co_return ToOperationResult(co_await _server->RetryStage(cityId, option));
}

Task<OperationResultOf<data::TournamentCityRecentPlayers>> TournamentsService::GetCityRecentPlayers(
    std::string cityId, int count, CancellationToken token) {
  co_return ToOperationResult(co_await _server->GetCityRecentPlayers(cityId, count, token));
}

}  // namespace client
