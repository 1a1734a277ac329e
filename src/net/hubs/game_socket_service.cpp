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

Task<bool> GameSocketService::CheckGameRoomNotExistedAndNotifyClients() {
  int asked = Number();
  auto room = co_await _lobbyServerMethods->GetRoomConnectionData();
  bool isGone = room.Success() && !room.Item && asked == Number();  // else the player is in another room by now
  if (isGone) {
    LogWarning("Room destroyed while reconnecting, invoke targetRoomNotFound event");
    TargetRoomNotFound.Raise();
  }
  co_return isGone;
}

Task<> GameSocketService::CheckRoomWhileReconnecting() {
  constexpr double SecondsBetweenChecks = 1;
  AtomicBool::Run run(_roomDeletionCheckRunning);
  while (run && ConnectionState() == net::HubState::Reconnecting) {
    if (co_await CheckGameRoomNotExistedAndNotifyClients()) {
      Close();
      co_return;
    }
    co_await Delay(SecondsBetweenChecks);
  }
}

Task<> GameSocketService::CustomHandleSocketError(std::string) { co_await CheckGameRoomNotExistedAndNotifyClients(); }

}  // namespace client
