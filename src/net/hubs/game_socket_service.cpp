#include "game_socket_service.h"

#include "data/rooms.h"
#include "net/rest/methods/lobby_server_methods.h"

namespace client {

Task<HubInvokeResult> GameSocketService::AwaitResult(std::string method, std::optional<Call> call) {
  if (!call) {
    co_return HubInvokeResult();
  }
  auto response = co_await std::move(*call);
  if (!response || !*response) {
    std::string error = response ? "the result is missing" : response.error;
    LogError("Failed to invoke hub method {0}: {1}", method, error);
    co_return HubInvokeResult{.ErrorKey = "FailedToInvokeHubMethod", .Message = error};
  }
  HubInvokeResult result = std::move(**response);
  if (!result.Success) {
    LogInfo("Success = false on invoke hub method {0}: {1}", method, result.Message);
  }
  co_return result;
}

Task<> GameSocketService::LookForRoom() {
  int connectionNumber = ConnectionNumber();
  auto room = co_await _lobbyServerMethods->GetRoomConnectionData();
  if (!room.Success() || connectionNumber != ConnectionNumber()) {
    co_return;  // the request failed, or the connection has changed in the meantime
  }
  if (!room.Item) {
    LogWarning("Room destroyed while reconnecting, invoke targetRoomNotFound event");
    Close();
    TargetRoomNotFound.Raise();
  } else if (room.Item->RoomStatus == data::RoomStatus::Active) {
    TargetRoomFound.Raise(*room.Item);
  }
}

Task<> GameSocketService::CheckRoomWhileReconnecting() {
  constexpr double CheckIntervalSeconds = 1;
  AtomicBool::Guard guard(_roomDeletionCheckRunning);
  while (guard && ConnectionState() == net::HubState::Reconnecting) {
    co_await LookForRoom();
    co_await Delay(CheckIntervalSeconds);
  }
}

Task<> GameSocketService::CustomHandleSocketError(std::string) { co_await LookForRoom(); }

}  // namespace client
