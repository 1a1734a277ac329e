#include "lobby_server_methods.h"

#include "data/rooms.h"
#include "net/rest/authorized_rest_service.h"

namespace client {

Task<RequestResultOf<std::optional<data::RoomConnectionData>>> LobbyServerMethods::GetRoomConnectionData(
    CancellationToken token) {
  return _rest->Get<std::optional<data::RoomConnectionData>>("/lobby/connectionData", token);
}

Task<RequestResult> LobbyServerMethods::ClaimNewBetAvailable(CancellationToken token) {
  return _rest->Post("/lobby/claimNewAvailableBet", {}, token);
}

}  // namespace client
