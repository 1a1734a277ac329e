#pragma once

#include "data/rooms.h"
#include "engine/core/log.h"
#include "socket_service_base.h"

namespace client {

class LobbyServerMethods;

using data::HubInvokeResult;

/// The hub of the room in which the player sits.
class GameSocketService : public SocketServiceBase {
 public:
  GameSocketService() : SocketServiceBase("GameSocketService", GameServerTimeout) {}

  // Where the room is, as the lobby says while there is no connection: nowhere any more, or there. It may have moved.
  Event<> TargetRoomNotFound;
  Event<data::RoomConnectionData> TargetRoomFound;

  /// Calls a method of the room. Never fails: what has gone wrong is in the result.
  template <class... Args>
  Task<HubInvokeResult> HubInvoke(const std::string& method, const Args&... arguments) {
    if (ConnectionState() != net::HubState::Connected) {
      LogWarning("{0} was called without a connection", method);
      return Answer(method, {});
    }
    return Answer(method, _connection.Invoke<std::optional<HubInvokeResult>>(method, arguments...));
  }

 private:
  using Call = Task<json::Result<std::optional<HubInvokeResult>>>;

  static constexpr double GameServerTimeout = 6;

  static Task<HubInvokeResult> Answer(std::string method, std::optional<Call> call);

  void OnReconnecting() override { Start(CheckRoomWhileReconnecting()); }
  Task<> CustomHandleSocketError(std::string error) override;

  /// Asks where the room is, and tells everybody.
  Task<> LookForRoom();
  Task<> CheckRoomWhileReconnecting();

  Inject<LobbyServerMethods> _lobbyServerMethods;
  AtomicBool _roomDeletionCheckRunning;
};

}  // namespace client
