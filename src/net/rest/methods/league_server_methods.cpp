/*
 * Reads the local player's results for the league season. Both methods are plain GET requests that
 * hand back the service's task as it is, so errors and cancellation reach the caller unchanged and
 * nothing is cached here.
 */
#include "league_server_methods.h"

#include "data/leagues.h"
#include "net/rest/authorized_rest_service.h"

namespace client {

Task<RequestResultOf<data::SeasonDataResponse<data::LeaguePlayerSeasonStatistics>>>
LeagueServerMethods::GetPlayerSeasonStatistics(CancellationToken token) {
  return _rest->Get<data::SeasonDataResponse<data::LeaguePlayerSeasonStatistics>>("/leagues/getSeasonStatistics",
                                                                                  token);
}

Task<RequestResultOf<data::SeasonDataResponse<data::PartyDataResponse>>> LeagueServerMethods::GetPlayerPartyData(
    CancellationToken token) {
  return _rest->Get<data::SeasonDataResponse<data::PartyDataResponse>>("/leagues/getPlayerParty", token);
}

}  // namespace client
