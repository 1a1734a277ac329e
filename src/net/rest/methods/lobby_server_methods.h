#pragma once

#include "net/rest/rest_caller.h"

namespace data {
struct RoomConnectionData;
}  // namespace data

namespace client {

class AuthorizedRestService;

/// Where the player is at a table, and the stakes that are open.
class LobbyServerMethods : public Service {
 public:
  /// None if the player is at no table.
  Task<RequestResultOf<std::optional<data::RoomConnectionData>>> GetRoomConnectionData(CancellationToken token = {});
  Task<RequestResult> ClaimNewBetAvailable(CancellationToken token = {});

 private:
  Inject<AuthorizedRestService> _rest;
};

}  // namespace client
