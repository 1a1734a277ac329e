#include "sockets_watcher.h"

#include <fmt/format.h>

#include <algorithm>

#include "data/player.h"
#include "engine/json/enumerator.h"
#include "net/hubs/game_socket_service.h"
#include "net/hubs/lobby_socket_service.h"
#include "net/hubs/social_socket_service.h"
#include "net/rest/methods/auth_server_methods.h"
#include "room/room_transitions.h"
#include "runtime/component_lifecycle_service.h"
#include "runtime/igame_room_actions.h"
#include "services/analytics/anal_service.h"
#include "services/player/player_profile_service.h"
#include "ui/framework/another_client_connected_popup.h"
#include "ui/framework/connection_lost_popup.h"

namespace client {

class LobbyScreen;
class PreloaderScreen;
class WaitingScreen;

void SocketsWatcher::OnStart() {
  for (SocketServiceBase* socket : _sockets) {
    auto logDisconnect = [this, socket](const std::string& error) {
      _analytics->LogSocketDisconnectedWithError(socket->SocketType(), error);
    };
    socket->SocketReconnecting.Add(this, logDisconnect);
    socket->SocketError.Add(this, logDisconnect);
    socket->ConnectionRejected.Add(this, &SocketsWatcher::CheckPlayerStatus);
    socket->SocketConnected.Add(this, [this] { _hasCheckedPlayerStatus = false; });
    socket->SocketReconnected.Add(this, [this] { _hasCheckedPlayerStatus = false; });
  }
  _lifecycle->AppFocus.Add(this, [this] { _lastFocusChangeTime = Loop::Current().RealTime.Now(); });
  _lifecycle->AppPaused.Add(this, [this] { _lastPauseOrResumeTime = Loop::Current().RealTime.Now(); });
}

void SocketsWatcher::OnPostTick() {
  bool isCheckDue = _checkRateLimiter.TryCapturePerformAction();
  if (!isCheckDue) {
    return;
  }
  if (_uiController->IsScreenOpen<WaitingScreen>() || _uiController->IsScreenOpen<PreloaderScreen>()) {
    // While these screens are open, other code connects the hubs.
    UpdateConnectionLostPopup(IsAnyConnectionLost());
    return;
  }
  constexpr auto Queue = PopupsQueueType::AnotherClientConnected;
  bool hasAnotherClientConnected = _uiController->GetActiveOrEnqueuedPopup<AnotherClientConnectedPopup>(Queue);
  if (hasAnotherClientConnected) {
    // Stay disconnected until the player restarts this client. Reconnecting would interrupt the other one.
    for (SocketServiceBase* socket : _sockets) {
      socket->Close();
    }
    return;
  }
  ConnectAndUpdatePopupForCurrentScreen();
  bool hasSignedIn = _profile->PlayerProfile().Id != 0;  // not if the client must be updated first
  if (hasSignedIn) {
    ConnectIfDisconnected(*_socialSocket);
  }
}

void SocketsWatcher::ConnectAndUpdatePopupForCurrentScreen() {
  if (_gameRoomActions->IsInGame()) {
    _lobbySocket->Close();
    ConnectAndUpdatePopup(*_gameSocket);
  } else if (_uiController->IsScreenOpen<LobbyScreen>()) {
    _gameSocket->Close();
    ConnectAndUpdatePopup(*_lobbySocket);
  } else if (!IsAnyConnectionLost()) {
    // Other screens, such as the results of a series stage, need no hub, so they never open the popup. They only close
    // it, once the hubs that are still open have reconnected.
    UpdateConnectionLostPopup(/*isLost=*/false);
  }
}

/// Requests the player's data, because a hub does not say why it rejects a connection. If the player has been banned,
/// RestService handles the response. If the request fails, it is repeated after the next rejection.
Task<> SocketsWatcher::CheckPlayerStatus() {
  if (_hasCheckedPlayerStatus) {
    co_return;
  }
  _hasCheckedPlayerStatus = true;
  auto player = co_await _authServerMethods->GetCurrentPlayer();
  _hasCheckedPlayerStatus = player.Success();
}

void SocketsWatcher::ConnectIfDisconnected(SocketServiceBase& socket) {
  if (socket.IsDisconnected()) {
    Start(socket.ConnectAsync());
  }
}

void SocketsWatcher::ConnectAndUpdatePopup(SocketServiceBase& socket) {
  UpdateConnectionLostPopup(!socket.IsConnected());
  ConnectIfDisconnected(socket);
}

bool SocketsWatcher::IsAnyConnectionLost() const {
  auto isLost = [](const SocketServiceBase* socket) {
    return socket->ConnectionState() == net::HubState::Reconnecting;
  };
  return _roomTransitions->IsWaitingForServer() || std::ranges::any_of(_sockets, isLost);
}

void SocketsWatcher::UpdateConnectionLostPopup(bool isLost) {
  if (!isLost) {
    if (_lostSince) {
      HideConnectionLost();
      _lostSince.reset();
    }
    return;
  }
  double now = Loop::Current().RealTime.Now();
  if (!_lostSince) {
    _lostSince = now;
    return;
  }
  // After a return from the background, the hubs need a moment to reconnect. A window can return without the focus.
  bool wasRecentlyInBackground = now - std::max(_lastFocusChangeTime, _lastPauseOrResumeTime) <= SecondsBeforeNotify;
  if (now - *_lostSince > SecondsBeforeNotify && !wasRecentlyInBackground) {
    ShowConnectionLost();
  }
}

void SocketsWatcher::ShowConnectionLost() {
  bool isNewPopup = ConnectionLostPopup::Show(*_uiController);
  if (isNewPopup) {
    _lastConnectionLostPopupTime = Loop::Current().RealTime.Now();
    LogInfo("[SocketsWatcher] Reconnect happened | {0} | {1}", DescribeTimes(), DescribeSockets());
    ConnectionLost.Raise();
  }
}

void SocketsWatcher::HideConnectionLost() {
  bool wasShown = ConnectionLostPopup::Complete(*_uiController);
  if (wasShown) {
    double popupSeconds = Loop::Current().RealTime.Now() - _lastConnectionLostPopupTime;
    LogInfo("[SocketsWatcher] ConnectionLostPopup closed | {0} popup={1}s", DescribeTimes(),
            fmt::format("{:.1f}", popupSeconds));
  }
}

std::string SocketsWatcher::DescribeTimes() const {
  double now = Loop::Current().RealTime.Now();
  return fmt::format("disconnect={:.1f}s focus={:.1f}s pause={:.1f}s", now - _lostSince.value_or(now),
                     now - _lastFocusChangeTime, now - _lastPauseOrResumeTime);
}

std::string SocketsWatcher::DescribeSockets() const {
  std::string text;
  for (const SocketServiceBase* socket : _sockets) {
    std::string_view state = json::NameOf(socket->ConnectionState());
    text += (text.empty() ? "" : ", ") + socket->SocketType() + "=" + std::string(state);
  }
  return text;
}

}  // namespace client
