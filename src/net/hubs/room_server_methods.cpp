#include "room_server_methods.h"

#include "net/rest/authorized_rest_service.h"
#include "net/rest/methods/lobby_server_methods.h"
#include "util/result_keys.h"
#include "util/task_helper.h"

namespace client {

RoomServerMethods::Connection RoomServerMethods::Enter(std::string url, std::optional<std::string> body) {
  return _rest->DoOnce<data::RoomConnectionData>(
      {.url = std::move(url),
       .body = std::move(body),
       .expectedKeys = {ResultKeys::PlayerAlreadyInRoom, ResultKeys::PlayerAlreadyInThisRoom,
                        ResultKeys::PlayerNotEnoughChips, ResultKeys::UnexpectedError}},
      [&lobby = *_lobby] { return lobby.FindRoom(); });
}

RoomServerMethods::Connection RoomServerMethods::EnterRoomAsync(std::string roomId) {
  return Enter("/lobby/" + PercentEncoded(roomId) + "/enter");
}

Task<RequestResultOf<std::vector<data::PlayerInviteInfo>>> RoomServerMethods::GetPlayerInvites(
    std::string gameServerUrl, std::string roomId, CancellationToken token) {
  return _rest->Get<std::vector<data::PlayerInviteInfo>>(
      gameServerUrl + "/game/" + PercentEncoded(roomId) + "/getPlayerInvites", token);
}

Task<RequestResult> RoomServerMethods::ExitRoomAsync(std::string gameServerUrl, std::string roomId) {
  return _rest->Ensure(
      {.url = gameServerUrl + "/game/" + PercentEncoded(roomId) + "/exit",
       .doneKeys = {ResultKeys::PlayerNotInTheRoom, ResultKeys::PlayerNotInThisRoom, ResultKeys::RoomDoesNotExist}});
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
RoomServerMethods::Connection RoomServerMethodsOf<Game>::PlayAsync(data::RoomSettingsOf<Game> settings) {
  return Enter(std::string("/") + Game::Route + "/lobby/play", AsBody(settings));
}

template <class Game>
RoomServerMethods::Connection RoomServerMethodsOf<Game>::CreateRoomAndInvitePlayerAsync(
    data::RoomSettingsOf<Game> settings, std::int64_t playerId) {
  return Enter(std::string("/") + Game::Route + "/lobby/createRoomAndInvitePlayer",
               AsBody(data::RoomSettingWithInvitePlayer<Game>::Of(settings, playerId)));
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
