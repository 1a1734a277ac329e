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

  /// Says in place of the server what has come of a way to a table: that the player sits at one already, if he does.
  Task<RequestResultOf<data::RoomConnectionData>> FindRoom();

  Task<RequestResult> ClaimNewBetAvailable();

 private:
  Inject<AuthorizedRestService> _rest;
};

}  // namespace client
