#include "service.h"
#include "util/result_keys.h"

namespace service {

/// Here begin the games: each will bring its hub and its rooms, and show those that are open in `service.quarn.tables`
/// and `service.domino.tables`. Until then there is no server to play on, and nobody is in a room.
void AddRooms(Service& service) {
  auto refuse = [](const Call&) { throw Refusal(client::ResultKeys::NoGameServerAvailable); };
  for (const char* route :
       {"POST /quarn/lobby/play", "POST /quarn/lobby/createRoomAndInvitePlayer", "POST /domino/lobby/play",
        "POST /domino/lobby/createRoomAndInvitePlayer", "POST /lobby/{}/enter"}) {
    service.api.Add(route, refuse);
  }
  service.api.Add("GET /lobby/connectionData", [](const Call&) { return std::optional<data::RoomConnectionData>(); });
  service.api.Add("POST /lobby/claimNewAvailableBet",
                  [](const Call&) { throw Refusal(client::ResultKeys::PlayerHaveNoNewAvailableBet); });
}

}  // namespace service
