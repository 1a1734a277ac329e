/*
 * Builds the requests for city tournaments, trophies and the grand tournament, and passes them to
 * AuthorizedRestService. The calls fall into three groups: GET queries, idempotent changes that
 * may be sent twice, and changes that are sent once, with a lookup in case the response is lost.
 * The lookups read state and don't repeat the change: ResumeSeries asks LobbyServerMethods, while
 * RollRewardWheel and RetryStage reload the tournaments through FindSeries. If the reload fails,
 * its error is passed on, so that it isn't mistaken for proof that nothing changed.
 */
#include "tournaments_server_methods.h"

#include "data/grand_tournament.h"
#include "data/rooms.h"
#include "data/tournaments.h"
#include "lobby_server_methods.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/url.h"
#include "util/result_keys.h"

namespace client {

namespace {

struct CityRequest {
  std::string CityId;

  JSON(CityId)
};

struct RollWheelRequest {
  std::string CityId;
  std::int64_t SelectedBet = 0;

  JSON(CityId, SelectedBet)
};

struct RetryStageRequest {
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

Task<RequestResult> TournamentsServerMethods::SelectTrophy(std::string cityId) {
  // Selecting and deselecting share the key "trophy", so the last choice wins. If selecting A,
  // selecting B and deselecting are all waiting, only the deselection is sent.
  return _rest->SendIdempotent({.url = "/tournaments/selectTrophy",
                                .body = ToJsonBody(CityRequest{std::move(cityId)}),
                                .alreadyDoneErrors = {ResultKeys::TournamentTrophyAlreadySelected},
                                .coalescingKey = "trophy"});
}

/// Sends "null", because the server expects a body in this call.
Task<RequestResult> TournamentsServerMethods::DeselectTrophy() {
  // The body is set by hand because the SendIdempotent overload without a response type doesn't
  // fill in a missing one, as SendAndParse does.
  return _rest->SendIdempotent({.url = "/tournaments/deselectTrophy",
                                .body = "null",
                                .alreadyDoneErrors = {ResultKeys::TournamentTrophyNotSelected},
                                .coalescingKey = "trophy"});
}

Task<RequestResultOf<data::RoomConnectionData>> TournamentsServerMethods::ResumeSeries(std::string cityId) {
  // Sent only once. If the response is lost, the lobby is asked whether the player got into a
  // room. The call is quiet, so showing errors is left to the caller.
  return _rest->SendOnceOrFindOutcome<data::RoomConnectionData>(
      {.url = "/tournamentLobby/resumeSeries", .body = ToJsonBody(CityRequest{std::move(cityId)}), .isQuiet = true},
      [this] { return _lobby->FindJoinOutcome(); });
}

Task<RequestResultOf<data::RetryStageOptions>> TournamentsServerMethods::GetRetryOptions(std::string cityId,
                                                                                         CancellationToken token) {
  return _rest->Get<data::RetryStageOptions>(Path("/tournaments/getRetryOptions").With("cityId", cityId), token);
}

// Returns an error if the tournaments can't be loaded. Otherwise it succeeds with the city's
// series, or with std::nullopt if the city isn't listed, so callers must check the result before
// the item.
Task<RequestResultOf<TournamentsServerMethods::OptionalSeries>> TournamentsServerMethods::FindSeries(
    std::string cityId) {
  auto tournaments = co_await GetTournaments();
  if (!tournaments.Success()) {
    co_return tournaments.WithoutItem();
  }
  auto city = std::ranges::find(tournaments.Item.Cities, cityId, &data::City::CityId);
  OptionalSeries series;
  if (city != tournaments.Item.Cities.end()) {
    series = city->SeriesProgress;
  }
  co_return RequestResultOf<OptionalSeries>::CreateSuccess(series);
}

Task<RequestResultOf<data::TournamentWheelRolledReward>> TournamentsServerMethods::RollRewardWheel(
    std::string cityId, std::int64_t selectedBet) {
  // `cityId` is copied into the body and not moved, because the lookup may need it after this
  // method has returned.
  return _rest->SendOnceOrFindOutcome<data::TournamentWheelRolledReward>(
      {.url = "/tournaments/rollRewardWheel",
       .body = ToJsonBody(RollWheelRequest{cityId, selectedBet}),
       .handledErrors = {ResultKeys::TournamentSeriesAlreadyStarted}},
      [=, this] { return FindReward(cityId); });
}

/// Rolling the wheel starts a series, which then contains the reward.
Task<RequestResultOf<data::TournamentWheelRolledReward>> TournamentsServerMethods::FindReward(std::string cityId) {
  auto series = co_await FindSeries(cityId);
  if (!series.Success()) {
    co_return series.WithoutItem();
  }
  // The tournaments were loaded but show no series, so the wheel was not rolled.
  if (!series.Item) {
    co_return ChangeNotMadeError();
  }
  co_return RequestResultOf<data::TournamentWheelRolledReward>::CreateSuccess({series.Item->BetReward});
}

Task<RequestResult> TournamentsServerMethods::RetryStage(std::string cityId, data::RetryType retryOption) {
  // Only a defeated stage can be retried, so the error that it isn't defeated is taken to mean
  // that an earlier request got through.
  return _rest->SendOnceOrFindOutcome({.url = "/tournaments/retryStage",
                                       .body = ToJsonBody(RetryStageRequest{cityId, retryOption}),
                                       .alreadyDoneErrors = {ResultKeys::TournamentSeriesStageNotDefeated}},
                                      [=, this] { return FindStageRetryOutcome(cityId); });
}

Task<RequestResult> TournamentsServerMethods::FindStageRetryOutcome(std::string cityId) {
  auto series = co_await FindSeries(cityId);
  if (!series.Success()) {
    co_return series.WithoutItem();
  }
  // A series whose status isn't Defeated proves that the retry was made. With the status Defeated,
  // or with no series at all, the result is ChangeNotMadeError.
  bool canPlayAgain = series.Item && series.Item->SeriesStageStatus != data::SeriesStageStatus::Defeated;
  co_return canPlayAgain ? RequestResult::CreateSuccess() : ChangeNotMadeError();
}

Task<RequestResult> TournamentsServerMethods::ExitSeries(std::string cityId) {
  // A repeated exit finds no started series, and that error counts as already done.
  return _rest->SendIdempotent({.url = "/tournaments/exitSeries",
                                .body = ToJsonBody(CityRequest{std::move(cityId)}),
                                .isQuiet = true,
                                .alreadyDoneErrors = {ResultKeys::TournamentSeriesNotStarted}});
}

Task<RequestResultOf<data::TournamentCityRecentPlayers>> TournamentsServerMethods::GetCityRecentPlayers(
    std::string cityId, int count, CancellationToken token) {
  return _rest->Get<data::TournamentCityRecentPlayers>(
      Path("/tournaments/cityRecentPlayers").With("cityId", cityId).With("count", count), token);
}

}  // namespace client
