#include "tournaments_server_methods.h"

#include "data/grand_tournament.h"
#include "data/rooms.h"
#include "data/tournaments.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/url.h"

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

Task<RequestResult> TournamentsServerMethods::SelectTrophy(std::string cityId, CancellationToken token) {
  RequestResult result =
      co_await _rest->Post<json::Raw>("/tournaments/selectTrophy", Body(City{std::move(cityId)}), token);
  co_return result;
}

Task<RequestResult> TournamentsServerMethods::DeselectTrophy(CancellationToken token) {
  RequestResult result = co_await _rest->Post<json::Raw>("/tournaments/deselectTrophy", "null", token);
  co_return result;
}

Task<RequestResultOf<data::RoomConnectionData>> TournamentsServerMethods::ResumeSeries(std::string cityId,
                                                                                       CancellationToken token) {
  return _rest->Post<data::RoomConnectionData>("/tournamentLobby/resumeSeries", Body(City{std::move(cityId)}), token);
}

Task<RequestResultOf<data::RetryStageOptions>> TournamentsServerMethods::GetRetryOptions(std::string cityId,
                                                                                         CancellationToken token) {
  return _rest->Get<data::RetryStageOptions>(Path("/tournaments/getRetryOptions").With("cityId", cityId), token);
}

Task<RequestResultOf<data::TournamentWheelRolledReward>> TournamentsServerMethods::RollRewardWheel(
    std::string cityId, std::int64_t selectedBet, CancellationToken token) {
  return _rest->Post<data::TournamentWheelRolledReward>("/tournaments/rollRewardWheel",
                                                        Body(Roll{std::move(cityId), selectedBet}), token);
}

Task<RequestResult> TournamentsServerMethods::RetryStage(std::string cityId, data::RetryType retryOption,
                                                         CancellationToken token) {
  return _rest->Post("/tournaments/retryStage", Body(Retry{std::move(cityId), retryOption}), token);
}

Task<RequestResult> TournamentsServerMethods::ExitSeries(std::string cityId, CancellationToken token) {
  return _rest->Post("/tournaments/exitSeries", Body(City{std::move(cityId)}), token);
}

Task<RequestResultOf<data::TournamentCityRecentPlayers>> TournamentsServerMethods::GetCityRecentPlayers(
    std::string cityId, int count, CancellationToken token) {
  return _rest->Get<data::TournamentCityRecentPlayers>(
      Path("/tournaments/cityRecentPlayers").With("cityId", cityId).With("count", count), token);
}

}  // namespace client
