#pragma once

#include "net/rest/rest_caller.h"

namespace data {
struct RoomConnectionData;
}  // namespace data

namespace client {

class AuthorizedRestService;

/// Finds the room that the player is in, and claims newly available bets.
class LobbyServerMethods : public Service {
 public:
  /// Returns std::nullopt if the player is not in a room.
  Task<RequestResultOf<std::optional<data::RoomConnectionData>>> GetRoomConnectionData(CancellationToken token = {});

  /// Call this if the response to a request to enter a room was lost. Returns the error PlayerAlreadyInRoom if the
  /// player is now in a room, and ChangeNotMadeError() if not.
  Task<RequestResultOf<data::RoomConnectionData>> FindJoinOutcome();

  Task<RequestResult> ClaimNewBetAvailable();

 private:
  Inject<AuthorizedRestService> _rest;
};

}  // namespace client
