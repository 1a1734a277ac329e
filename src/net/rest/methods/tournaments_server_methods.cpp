#include "tournaments_server_methods.h"

#include "data/grand_tournament.h"
#include "data/rooms.h"
#include "data/tournaments.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/url.h"
#include "util/result_keys.h"

namespace client {

namespace {

struct City {
  std::string CityId;

  JSON(CityId)
};

struct Roll {
  std::string CityId;
  std::int64_t SelectedBet = 0;

  JSON(CityId, SelectedBet)
};

struct Retry {
  std::string CityId;
  data::RetryType RetryOption{};

  JSON(CityId, RetryOption)
};

}  // namespace

Task<RequestResultOf<data::GetTournamentsResponse>> TournamentsServerMethods::GetTournaments(CancellationToken token) {
  return _rest->Get<data::GetTournamentsResponse>("/tournaments/getTournaments", token);
}

Task<RequestResultOf<data::GrandTournamentLeaderboardResponse>> TournamentsServerMethods::GetGrandTournamentLeaderboard(
    std::string groupId, CancellationToken token) {
  std::string path = Path("/grandTournament/getGrandTournamentLeaderboard").With("groupId", groupId);
  return _rest->Get<data::GrandTournamentLeaderboardResponse>(path, token);
}

Task<RequestResultOf<data::GetTrophiesResponse>> TournamentsServerMethods::GetTrophies(CancellationToken token) {
  return _rest->Get<data::GetTrophiesResponse>("/tournaments/getTrophies", token);
}

Task<RequestResult> TournamentsServerMethods::SelectTrophy(std::string cityId, CancellationToken) {
  RequestResult result =
      co_await _rest->Ensure("/tournaments/selectTrophy", {ResultKeys::TournamentTrophyAlreadySelected}, Body(City{std::move(cityId)}));
  co_return result;
}

Task<RequestResult> TournamentsServerMethods::DeselectTrophy(CancellationToken) {
  RequestResult result = co_await _rest->Ensure("/tournaments/deselectTrophy", {ResultKeys::TournamentTrophyNotSelected}, "null");
  co_return result;
}

Task<RequestResultOf<data::RoomConnectionData>> TournamentsServerMethods::ResumeSeries(std::string cityId,
                                                                                       CancellationToken) {
  return _rest->Ensure<data::RoomConnectionData>("/tournamentLobby/resumeSeries", Body(City{std::move(cityId)}));
}

Task<RequestResultOf<data::RetryStageOptions>> TournamentsServerMethods::GetRetryOptions(std::string cityId,
                                                                                         CancellationToken token) {
  return _rest->Get<data::RetryStageOptions>(Path("/tournaments/getRetryOptions").With("cityId", cityId), token);
}

Task<RequestResultOf<data::TournamentWheelRolledReward>> TournamentsServerMethods::RollRewardWheel(
    std::string cityId, std::int64_t selectedBet, CancellationToken) {
  return _rest->Ensure<data::TournamentWheelRolledReward>("/tournaments/rollRewardWheel",
                                                          Body(Roll{std::move(cityId), selectedBet}));
}

Task<RequestResult> TournamentsServerMethods::RetryStage(std::string cityId, data::RetryType retryOption,
                                                         CancellationToken) {
  return _rest->Ensure("/tournaments/retryStage", {ResultKeys::TournamentSeriesStageNotDefeated},
                       Body(Retry{std::move(cityId), retryOption}));
}

Task<RequestResult> TournamentsServerMethods::ExitSeries(std::string cityId, CancellationToken) {
  return _rest->Ensure("/tournaments/exitSeries", {ResultKeys::TournamentSeriesNotStarted}, Body(City{std::move(cityId)}));
}

Task<RequestResultOf<data::TournamentCityRecentPlayers>> TournamentsServerMethods::GetCityRecentPlayers(
    std::string cityId, int count, CancellationToken token) {
  return _rest->Get<data::TournamentCityRecentPlayers>(
      Path("/tournaments/cityRecentPlayers").With("cityId", cityId).With("count", count), token);
}

}  // namespace client
