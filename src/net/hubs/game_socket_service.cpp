/*
 * Turns failed hub calls into ordinary results, and checks the fate of the room when the
 * connection has trouble. While reconnecting, a loop calls LookForRoom about once per second,
 * which raises an event if the room is gone or active. A socket error triggers a single check.
 */
#include "game_socket_service.h"

#include "data/rooms.h"
#include "net/rest/methods/lobby_server_methods.h"

namespace client {

Task<HubInvokeResult> GameSocketService::RejectCall(std::string method) {
  LogWarning("{0} was called without a connection", method);
  co_return HubInvokeResult();
}

Task<HubInvokeResult> GameSocketService::AwaitResult(std::string method, Call call) {
  json::Result<std::optional<HubInvokeResult>> response = co_await std::move(call);
  std::string error = response.error;
  // A response without an error can still lack a value, which must be caught before it is
  // dereferenced below.
  if (error.empty() && !response.value) {
    error = "the result is missing";
  }
  if (!error.empty()) {
    LogError("Failed to invoke hub method {0}: {1}", method, error);
    co_return HubInvokeResult{.ErrorKey = "FailedToInvokeHubMethod", .Message = error};
  }
  HubInvokeResult result = std::move(*response.value);
  if (!result.Success) {
    LogInfo("Success = false on invoke hub method {0}: {1}", method, result.Message);
  }
  co_return result;
}

Task<bool> GameSocketService::LookForRoom() {
  // Remembered to detect whether the connection changed during the request. If so, the answer is
  // dropped without raising an event.
  int connectionVersion = ConnectionVersion();
  auto room = co_await _lobbyServerMethods->GetRoomConnectionData();
  if (connectionVersion != ConnectionVersion()) {
    co_return true;  // the response may be about another room
  }
  if (!room.Success()) {
    co_return false;  // it is still unknown whether the room exists
  }
  if (!room.Item) {
    LogWarning("Room destroyed while reconnecting, invoke targetRoomNotFound event");
    Close();
    TargetRoomNotFound.Raise();
  } else if (room.Item->RoomStatus == data::RoomStatus::Active) {  // and not on its way to another server
    TargetRoomFound.Raise(*room.Item);
  }
  co_return true;
}

Task<> GameSocketService::CheckRoomWhileReconnecting() {
  constexpr double CheckIntervalSeconds = 1;
  // Reconnecting can begin again while an earlier loop is still in its delay. The guard ends the
  // second loop, and the first one carries on.
  AtomicBool::Guard guard(_roomDeletionCheckRunning);
  if (!guard) {
    co_return;
  }
  while (ConnectionState() == net::HubState::Reconnecting) {
    co_await LookForRoom();  // if the room is gone or has moved, this ends the reconnecting
    co_await Delay(CheckIntervalSeconds);
  }
}

Task<> GameSocketService::CustomHandleSocketError(std::string) { co_await LookForRoom(); }

}  // namespace client
