/*
 * Asks the server which room the player is in, and uses the same question to settle a join request
 * whose response was lost. The bet claim is independent of this.
 */
#include "lobby_server_methods.h"

#include "data/rooms.h"
#include "net/rest/authorized_rest_service.h"
#include "util/result_keys.h"

namespace client {

Task<RequestResultOf<std::optional<data::RoomConnectionData>>> LobbyServerMethods::GetRoomConnectionData(
    CancellationToken token) {
  auto room = co_await _rest->Get<std::optional<data::RoomConnectionData>>("/lobby/connectionData", token);
  // If Item is empty, the result goes out unchanged, be it a null response or a failure.
  if (room.Item && room.Item->RoomId.empty()) {
    co_return RequestResult::CreateDeserializationError();  // the response is neither a room nor null
  }
  co_return room;
}

Task<RequestResultOf<data::RoomConnectionData>> LobbyServerMethods::FindJoinOutcome() {
  auto room = co_await GetRoomConnectionData();
  // Without this check, a failed lookup would be reported as a join that didn't happen.
  if (!room.Success()) {
    co_return room.WithoutItem();
  }
  if (room.Item) {
    co_return RequestResult::CreateBadRequest({.Key = ResultKeys::PlayerAlreadyInRoom});  // the caller then rejoins it
  }
  co_return ChangeNotMadeError();
}

Task<RequestResult> LobbyServerMethods::ClaimNewBetAvailable() {
  // Having no new bet left to claim counts as already done.
  return _rest->SendIdempotent(
      {.url = "/lobby/claimNewAvailableBet", .alreadyDoneErrors = {ResultKeys::PlayerHaveNoNewAvailableBet}});
}

}  // namespace client
