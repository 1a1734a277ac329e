#include "room_server_methods.h"

#include "net/rest/authorized_rest_service.h"
#include "util/result_keys.h"
#include "util/task_helper.h"

namespace client {

Task<RequestResultOf<data::RoomConnectionData>> RoomServerMethods::EnterRoomAsync(std::string roomId,
                                                                                  CancellationToken) {
  return _rest->Ensure<data::RoomConnectionData>("/lobby/" + PercentEncoded(roomId) + "/enter", "null");
}

Task<RequestResultOf<std::vector<data::PlayerInviteInfo>>> RoomServerMethods::GetPlayerInvites(
    std::string gameServerUrl, std::string roomId, CancellationToken token) {
  return _rest->Get<std::vector<data::PlayerInviteInfo>>(
      gameServerUrl + "/game/" + PercentEncoded(roomId) + "/getPlayerInvites", token);
}

Task<RequestResult> RoomServerMethods::ExitRoomAsync(std::string gameServerUrl, std::string roomId,
                                                     CancellationToken) {
  return _rest->Ensure(gameServerUrl + "/game/" + PercentEncoded(roomId) + "/exit", {ResultKeys::PlayerNotInTheRoom});
}

Task<bool> RoomServerMethods::IsSuccess(Task<HubInvokeResult> call) { co_return (co_await std::move(call)).Success; }

Task<> RoomServerMethods::SetApplicationFocusAsync(std::string roomId, bool isInFocus, CancellationToken token) {
  constexpr int MostRetries = 3;
  int report = ++_focusReport;
  co_await NextFrame();
  if (!_socket->IsConnected()) {
    co_return;
  }
  for (int retry = 0; report == _focusReport; ++retry) {
    if (co_await Call("SetApplicationFocus", roomId, isInFocus) || retry == MostRetries || report != _focusReport) {
      co_return;
    }
    LogWarning("Set Focus failed, retrying... {0}", retry + 1);
    co_await SafeDelay(1, token);
  }
}

template <class Game>
Task<RequestResultOf<data::RoomConnectionData>> RoomServerMethodsOf<Game>::PlayAsync(
    data::RoomSettingsOf<Game> settings, CancellationToken) {
  return _rest->template Ensure<data::RoomConnectionData>(std::string("/") + Game::Route + "/lobby/play",
                                                          Body(settings));
}

template <class Game>
Task<RequestResultOf<data::RoomConnectionData>> RoomServerMethodsOf<Game>::CreateRoomAndInvitePlayerAsync(
    data::RoomSettingsOf<Game> settings, std::int64_t playerId, CancellationToken) {
  auto invitation = data::RoomSettingWithInvitePlayer<Game>::Of(settings, playerId);
  return _rest->template Ensure<data::RoomConnectionData>(
      std::string("/") + Game::Route + "/lobby/createRoomAndInvitePlayer", Body(invitation));
}

template <class Game>
Task<RequestResultOf<data::Room<Game>>> RoomServerMethodsOf<Game>::GetRoomAsync(std::string gameServerUrl,
                                                                                std::string roomId,
                                                                                CancellationToken token) {
  return _rest->template Get<data::Room<Game>>(gameServerUrl + "/game/" + PercentEncoded(roomId), token);
}

template class RoomServerMethodsOf<data::QuarnGame>;
template class RoomServerMethodsOf<data::DominoGame>;

}  // namespace client
