#pragma once

#include "net/rest/rest_caller.h"

namespace data {
template <class T>
struct SeasonDataResponse;
struct LeaguePlayerSeasonStatistics;
struct PartyDataResponse;
}  // namespace data

namespace client {

class AuthorizedRestService;

/// Loads the local player's results in the current league season.
class LeagueServerMethods : public Service {
 public:
  Task<RequestResultOf<data::SeasonDataResponse<data::LeaguePlayerSeasonStatistics>>> GetPlayerSeasonStatistics(
      CancellationToken token = {});
  Task<RequestResultOf<data::SeasonDataResponse<data::PartyDataResponse>>> GetPlayerPartyData(
      CancellationToken token = {});

 private:
  Inject<AuthorizedRestService> _rest;
};

}  // namespace client
