#include "game_socket_service.h"

#include "data/rooms.h"
#include "net/rest/methods/lobby_server_methods.h"

namespace client {

Task<HubInvokeResult> GameSocketService::Answer(std::string method, std::optional<Call> call) {
  if (!call) {
    co_return HubInvokeResult();
  }
  auto answer = co_await std::move(*call);
  if (!answer || !*answer) {
    std::string problem = answer ? "there is no result" : answer.error;
    LogError("Failed to invoke hub method {0}: {1}", method, problem);
    co_return HubInvokeResult{.ErrorKey = "FailedToInvokeHubMethod", .Message = problem};
  }
  HubInvokeResult result = std::move(**answer);
  if (!result.Success) {
    LogInfo("Success = false on invoke hub method {0}: {1}", method, result.Message);
  }
  co_return result;
}

Task<> GameSocketService::LookForRoom() {
  int asked = Number();
  auto room = co_await _lobbyServerMethods->GetRoomConnectionData();
  if (!room.Success() || asked != Number()) {
    co_return;  // in the second case the player is in another room by now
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
  constexpr double SecondsBetweenChecks = 1;
  AtomicBool::Run run(_roomDeletionCheckRunning);
  while (run && ConnectionState() == net::HubState::Reconnecting) {
    co_await LookForRoom();
    co_await Delay(SecondsBetweenChecks);
  }
}

Task<> GameSocketService::CustomHandleSocketError(std::string) { co_await LookForRoom(); }

}  // namespace client
