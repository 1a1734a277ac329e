/*
 * Sends the requests about entering, leaving and inspecting a room, and reports the application's
 * focus to the room's hub. Entering, playing and inviting differ only in URL and body, and share
 * SendEnterRequest. Requests about an existing room go to the game server whose URL the caller
 * passes in.
 */
#include "room_server_methods.h"

#include "net/rest/authorized_rest_service.h"
#include "net/rest/methods/lobby_server_methods.h"
#include "util/result_keys.h"
#include "util/task_helper.h"

namespace client {

RoomServerMethods::ConnectionTask RoomServerMethods::SendEnterRequest(std::string url,
                                                                      std::optional<std::string> body) {
  // Entering a room changes state on the server, so the request is sent once, and FindJoinOutcome
  // serves to find out what became of it.
  return _rest->SendOnceOrFindOutcome<data::RoomConnectionData>(
      {.url = std::move(url), .body = std::move(body), .isQuiet = true},
      [&lobby = *_lobby] { return lobby.FindJoinOutcome(); });
}

RoomServerMethods::ConnectionTask RoomServerMethods::EnterRoomAsync(std::string roomId) {
  // Encoding keeps the id within one segment of the path: an id of "a/b" becomes "a%2Fb".
  auto response = co_await SendEnterRequest("/lobby/" + PercentEncode(roomId) + "/enter");
  if (response.Status == RequestStatus::NotFound) {  // has no error key of its own
    response.Error = data::ErrorResponse{.Key = ResultKeys::RoomDoesNotExist};
  }
  co_return response;
}

Task<RequestResultOf<std::vector<data::PlayerInviteInfo>>> RoomServerMethods::GetPlayerInvites(
    std::string gameServerUrl, std::string roomId, CancellationToken token) {
  return _rest->Get<std::vector<data::PlayerInviteInfo>>(
      gameServerUrl + "/game/" + PercentEncode(roomId) + "/getPlayerInvites", token);
}

Task<RequestResult> RoomServerMethods::ExitRoomAsync(std::string gameServerUrl, std::string roomId) {
  // The listed errors mean that the player is already out of the room, which is what the exit is
  // for, so they count as success.
  return _rest->SendIdempotent({.url = gameServerUrl + "/game/" + PercentEncode(roomId) + "/exit",
                                .isQuiet = true,
                                .alreadyDoneErrors = {ResultKeys::PlayerNotInTheRoom, ResultKeys::PlayerNotInThisRoom,
                                                      ResultKeys::RoomDoesNotExist}});
}

Task<bool> RoomServerMethods::AwaitSuccess(Task<HubInvokeResult> call) { co_return (co_await std::move(call)).Success; }

Task<> RoomServerMethods::SetApplicationFocusAsync(std::string roomId, bool isInFocus, CancellationToken token) {
  constexpr int MaxAttempts = 4;
  // Each report takes a new number, and a report is outdated once a higher number exists. If
  // reports 1 and 2 start in the same frame, report 1 finds 2 as the latest after the wait and
  // sends nothing.
  int reportId = ++_lastFocusReportId;
  co_await NextFrame();  // so that only the latest of several reports in a frame is sent
  if (!_socket->IsConnected()) {
    co_return;
  }
  auto isLatestReport = [&] { return reportId == _lastFocusReportId; };
  for (int attempt = 1; isLatestReport(); ++attempt) {
    bool isAccepted = co_await Call("SetApplicationFocus", roomId, isInFocus);
    // Checks again for a newer report, because one may have started during the call. With 4
    // attempts, a failure of the fourth ends the loop without another delay.
    bool shouldRetry = !isAccepted && isLatestReport() && attempt < MaxAttempts;
    if (!shouldRetry) {
      co_return;
    }
    LogWarning("Set Focus failed, retrying... {0}", attempt);
    co_await SafeDelay(1, token);
  }
}

template <class Game>
RoomServerMethods::ConnectionTask RoomServerMethodsOf<Game>::PlayAsync(data::RoomSettingsOf<Game> settings) {
  // The route in the URL selects the game, whereas entering by room id needs no route.
  return SendEnterRequest(std::string("/") + Game::Route + "/lobby/play", ToJsonBody(settings));
}

template <class Game>
RoomServerMethods::ConnectionTask RoomServerMethodsOf<Game>::CreateRoomAndInvitePlayerAsync(
    data::RoomSettingsOf<Game> settings, std::int64_t playerId) {
  return SendEnterRequest(std::string("/") + Game::Route + "/lobby/createRoomAndInvitePlayer",
                          ToJsonBody(data::RoomSettingWithInvitePlayer<Game>::Of(settings, playerId)));
}

template <class Game>
Task<RequestResultOf<data::Room<Game>>> RoomServerMethodsOf<Game>::GetRoomAsync(std::string gameServerUrl,
                                                                                std::string roomId,
                                                                                CancellationToken token) {
  return _rest->template Get<data::Room<Game>>(gameServerUrl + "/game/" + PercentEncode(roomId), token);
}

// Provides the template members defined above for both games, since other source files can't see
// their definitions.
template class RoomServerMethodsOf<data::QuarnGame>;
template class RoomServerMethodsOf<data::DominoGame>;

}  // namespace client
