#include "sockets_watcher.h"

#include <fmt/format.h>

#include <algorithm>

#include "data/player.h"
#include "engine/json/enumerator.h"
#include "net/hubs/game_socket_service.h"
#include "net/hubs/lobby_socket_service.h"
#include "net/hubs/social_socket_service.h"
#include "net/rest/methods/auth_server_methods.h"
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
    auto tell = [this, socket](const std::string& error) {
      _analService->LogSocketDisconnectedWithError(socket->SocketType(), error);
    };
    socket->SocketReconnecting.Add(this, tell);
    socket->SocketError.Add(this, tell);
    socket->TurnedAway.Add(this, &SocketsWatcher::AskWhy);
    socket->SocketConnected.Add(this, [this] { _hasAskedWhy = false; });
    socket->SocketReconnected.Add(this, [this] { _hasAskedWhy = false; });
  }
  _lifecycle->AppFocus.Add(this, [this] { _lastFocusTime = Loop::Current().RealTime.Now(); });
  _lifecycle->AppPaused.Add(this, [this] { _lastPauseTime = Loop::Current().RealTime.Now(); });
}

void SocketsWatcher::OnPostTick() {
  if (!_checkRateLimiter.TryCapturePerformAction()) {
    return;
  }
  if (_uiController->IsScreenOpen<WaitingScreen>() || _uiController->IsScreenOpen<PreloaderScreen>()) {
    TellWhetherLost(IsWayBlocked());
    return;
  }
  constexpr auto AnotherClient = PopupsQueueType::AnotherClientConnected;
  if (_uiController->GetActiveOrEnqueuedPopup<AnotherClientConnectedPopup>(AnotherClient)) {
    for (SocketServiceBase* socket : _sockets) {
      socket->Close();
    }
    return;
  }
  if (_gameRoomActions->IsInGame()) {
    _lobbySocket->Close();
    Require(*_gameSocket);
  } else if (_uiController->IsScreenOpen<LobbyScreen>()) {
    _gameSocket->Close();
    Require(*_lobbySocket);
  } else if (!IsWayBlocked()) {
    TellWhetherLost(false);  // results may stay open, for which no hub is needed
  }
  if (_profile->PlayerProfile().Id != 0) {  // else nobody has signed in, as beside a forced update
    Connect(*_socialSocket);
  }
}

/// A hub does not say what has become of the player. The API does, and that leads to where it can be read. If it fails,
/// it is asked again.
Task<> SocketsWatcher::AskWhy() {
  if (!std::exchange(_hasAskedWhy, true)) {
    auto player = co_await _authServerMethods->GetCurrentPlayer();
    _hasAskedWhy = player.Success();
  }
}

void SocketsWatcher::Connect(SocketServiceBase& socket) {
  if (socket.IsDisconnected()) {
    Start(socket.ConnectAsync());
  }
}

void SocketsWatcher::Require(SocketServiceBase& socket) {
  TellWhetherLost(!socket.IsConnected());
  Connect(socket);
}

/// Behind a loader the hubs are left to whoever has opened it.
bool SocketsWatcher::IsWayBlocked() const {
  auto isLost = [](const SocketServiceBase* socket) {
    return socket->ConnectionState() == net::HubState::Reconnecting;
  };
  return _gameRoomActions->IsWaitingForServer() || std::ranges::any_of(_sockets, isLost);
}

void SocketsWatcher::TellWhetherLost(bool isLost) {
  double now = Loop::Current().RealTime.Now();
  if (!isLost) {
    if (_lostSince) {
      if (ConnectionLostPopup::Complete(*_uiController)) {
        LogInfo("[SocketsWatcher] ConnectionLostPopup closed | {0} popup={1}s", Times(),
                fmt::format("{:.1f}", now - _lastConnectionLostPopupTime));
      }
      _lostSince.reset();
    }
    return;
  }
  double lastChange = std::max(_lastFocusTime, _lastPauseTime);
  if (!_lostSince) {
    _lostSince = now;
  } else if (now - *_lostSince > SecondsBeforeNotify && now - lastChange > SecondsBeforeNotify) {
    if (ConnectionLostPopup::Show(*_uiController)) {
      _lastConnectionLostPopupTime = now;
      LogInfo("[SocketsWatcher] Reconnect happened | {0} | {1}", Times(), StateOfAll());
      ConnectionLost.Raise();
    }
  }
}

std::string SocketsWatcher::Times() const {
  double now = Loop::Current().RealTime.Now();
  return fmt::format("disconnect={:.1f}s focus={:.1f}s pause={:.1f}s", now - _lostSince.value_or(now),
                     now - _lastFocusTime, now - _lastPauseTime);
}

std::string SocketsWatcher::StateOfAll() const {
  std::string text;
  for (const SocketServiceBase* socket : _sockets) {
    std::string_view state = json::NameOf(socket->ConnectionState());
    text += (text.empty() ? "" : ", ") + socket->SocketType() + "=" + std::string(state);
  }
  return text;
}

}  // namespace client
