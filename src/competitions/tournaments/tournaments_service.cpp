/*
 * Holds the tournament data that was last loaded and sends the player's actions to the server.
 * GetTournaments fills the cities and the grand tournament, while the refresher loads the trophies
 * separately. Changes of the selected trophy are published through _profileUpdates, both after a
 * trophy load and after a successful selection or deselection.
 */
#include "tournaments_service.h"

#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/tournaments_server_methods.h"
#include "runtime/app_runtime_config.h"
#include "runtime/gameplay_events.h"
#include "services/configs/presets_service.h"
#include "util/data_pipe.h"
#include "util/task_helper.h"

namespace client {

TournamentsService::TournamentsService()
    : _trophiesRefresher([this] { return _server->GetTrophies(); },
                         [this](const auto& response) {
                           _trophies = response.Item.Trophies;
                           // An empty trophy means none.
                           _profileUpdates->AcceptData(response.Item.SelectedTrophy.value_or(data::Trophy()));
                         }) {}

void TournamentsService::OnStart() {
  if (_config->Environment().Game == Game::Quarn) {  // Domino has no trophies
    _trophiesRefresher.RefreshOn(_events->LobbyOpened, _social->ResyncNeeded);
  }
}

Task<OperationResult> TournamentsService::GetTournaments() {
  auto response = co_await _server->GetTournaments();
  // After a failure, the data from the previous load stays. A success replaces the vector, so
  // references to its elements must not be kept across a load.
  if (response.Success()) {
    _cities = std::move(response.Item.Cities);
    // Callers dereference the preset of a listed city without a check, so cities without one must
    // not get into the list.
    std::erase_if(_cities, [this](const data::City& city) {
      return !_presets->TournamentPresets.GetCityPresetOrDefault(city.CityId);
    });
    _grandTournament = std::move(response.Item.GrandTournament);
  }
  co_return ToOperationResult(response.WithoutItem());
}

data::Trophy TournamentsService::FindTrophy(const std::string& cityId) const {
  if (!_trophies) {
    return {};
  }
  auto found = std::ranges::find(*_trophies, cityId, &data::Trophy::CityId);
  return found == _trophies->end() ? data::Trophy() : *found;
}

// Takes the ID by value, because the coroutine still needs it after the request, when a referenced
// string could be gone.
Task<bool> TournamentsService::SelectTrophy(std::string cityId) {
  RequestResult response = co_await _server->SelectTrophy(cityId);
  if (response.Success()) {
    // Only the city ID goes to the server. The tier for the profile comes from the trophies that
    // were last loaded.
    _profileUpdates->AcceptData(FindTrophy(cityId));
  }
  co_return response.Success();
}

Task<bool> TournamentsService::DeselectTrophy() {
  RequestResult response = co_await _server->DeselectTrophy();
  if (response.Success()) {
    _profileUpdates->AcceptData(data::Trophy());
  }
  co_return response.Success();
}

Task<std::vector<data::RetryOption>> TournamentsService::GetRetryOptions(std::string cityId, CancellationToken token) {
  // The lambda copies the ID and the token, so each attempt has its own arguments. The token goes
  // to the requests as well as to the retry loop.
  auto response =
      co_await RetryUntilSuccess(*this, [=, this] { return _server->GetRetryOptions(cityId, token); }, token);
  co_return std::move(response.Item.Options);
}

// Leaves the stored cities as they are. GetTournaments has to run again before Cities() can show
// the new state.
Task<OperationResult> TournamentsService::RetryStage(std::string cityId, data::RetryType option) {
  co_return ToOperationResult(co_await _server->RetryStage(cityId, option));
}

Task<OperationResultOf<data::TournamentCityRecentPlayers>> TournamentsService::GetCityRecentPlayers(
    std::string cityId, int count, CancellationToken token) {
  co_return ToOperationResult(co_await _server->GetCityRecentPlayers(cityId, count, token));
}

}  // namespace client
