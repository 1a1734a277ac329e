/*
 * Gives the client typed calls for tournaments, from loading cities and trophies to playing a
 * series. A series starts with RollRewardWheel, can be continued with ResumeSeries or RetryStage,
 * and is left with ExitSeries. Methods that load data accept a CancellationToken, and those that
 * change something don't.
 */
#pragma once

#include "net/rest/rest_caller.h"

namespace data {
// A scoped enum has int as its default underlying type, so this declaration is enough to pass it
// by value.
enum class RetryType;
struct GetTournamentsResponse;
struct GetTrophiesResponse;
struct GrandTournamentLeaderboardResponse;
struct RetryStageOptions;
struct RoomConnectionData;
struct SeriesProgress;
struct TournamentCityRecentPlayers;
struct TournamentWheelRolledReward;
}  // namespace data

namespace client {

class AuthorizedRestService;
class LobbyServerMethods;

/// Sends requests for city tournaments and the grand tournament.
class TournamentsServerMethods : public Service {
 public:
  Task<RequestResultOf<data::GetTournamentsResponse>> GetTournaments(CancellationToken token = {});
  Task<RequestResultOf<data::GrandTournamentLeaderboardResponse>> GetGrandTournamentLeaderboard(
      std::string groupId, CancellationToken token = {});
  Task<RequestResultOf<data::GetTrophiesResponse>> GetTrophies(CancellationToken token = {});
  Task<RequestResult> SelectTrophy(std::string cityId);
  Task<RequestResult> DeselectTrophy();
  Task<RequestResultOf<data::RoomConnectionData>> ResumeSeries(std::string cityId);
  Task<RequestResultOf<data::RetryStageOptions>> GetRetryOptions(std::string cityId, CancellationToken token = {});
  /// Starts a series of tournament games. Returns the reward for winning it, chosen by a wheel of fortune.
  Task<RequestResultOf<data::TournamentWheelRolledReward>> RollRewardWheel(std::string cityId,
                                                                           std::int64_t selectedBet);
  // Also succeeds if the response is lost but a lookup then finds a series that isn't defeated.
  Task<RequestResult> RetryStage(std::string cityId, data::RetryType retryOption);
  Task<RequestResult> ExitSeries(std::string cityId);
  Task<RequestResultOf<data::TournamentCityRecentPlayers>> GetCityRecentPlayers(std::string cityId, int count,
                                                                                CancellationToken token = {});

 private:
  using OptionalSeries = std::optional<data::SeriesProgress>;

  Task<RequestResultOf<OptionalSeries>> FindSeries(std::string cityId);
  Task<RequestResultOf<data::TournamentWheelRolledReward>> FindReward(std::string cityId);
  Task<RequestResult> FindStageRetryOutcome(std::string cityId);

  Inject<AuthorizedRestService> _rest;
  // Used only by ResumeSeries, to find out whether the player is in a room after a lost response.
  Inject<LobbyServerMethods> _lobby;
};

}  // namespace client
