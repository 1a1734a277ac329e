#pragma once

#include "data/rooms.h"
#include "engine/core/log.h"
#include "socket_service_base.h"

namespace client {

class LobbyServerMethods;

using data::HubInvokeResult;

/// The connection to the server hub for the room that the player is in.
class GameSocketService : public SocketServiceBase {
 public:
  GameSocketService() : SocketServiceBase("GameSocketService", GameServerTimeout) {}

  // Raised by LookForRoom. If the room is found, it may have moved to another server.
  Event<> TargetRoomNotFound;
  Event<data::RoomConnectionData> TargetRoomFound;

  /// Asks the lobby server whether the player's room still exists. Returns false if it does not respond. Called
  /// automatically when the connection is lost.
  Task<bool> LookForRoom();

  /// Calls a method of the room's hub. Does not throw. If the call fails, the result contains the error.
  template <class... Args>
  Task<HubInvokeResult> HubInvoke(const std::string& method, const Args&... arguments) {
    if (!IsConnected()) {
      return RejectCall(method);
    }
    return AwaitResult(method, _connection.Invoke<std::optional<HubInvokeResult>>(method, arguments...));
  }

 private:
  using Call = Task<json::Result<std::optional<HubInvokeResult>>>;

  static constexpr double GameServerTimeout = 6;

  static Task<HubInvokeResult> RejectCall(std::string method);
  static Task<HubInvokeResult> AwaitResult(std::string method, Call call);

  void OnReconnecting() override { Start(CheckRoomWhileReconnecting()); }
  Task<> CustomHandleSocketError(std::string error) override;

  Task<> CheckRoomWhileReconnecting();

  Inject<LobbyServerMethods> _lobbyServerMethods;
  AtomicBool _roomDeletionCheckRunning;
};

}  // namespace client
