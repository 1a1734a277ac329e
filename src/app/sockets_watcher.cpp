#include "sockets_watcher.h"

#include "engine/json/enumerator.h"
#include "net/hubs/game_socket_service.h"
#include "net/hubs/lobby_socket_service.h"
#include "net/hubs/social_socket_service.h"
#include "runtime/component_lifecycle_service.h"
#include "runtime/igame_room_actions.h"
#include "services/analytics/anal_service.h"
#include "ui/framework/connection_popups.h"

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
  }
  auto remember = [this] { _lastChange = Loop::Current().RealTime.Now(); };
  _lifecycle->AppFocus.Add(this, remember);
  _lifecycle->AppPaused.Add(this, remember);
}

void SocketsWatcher::OnPostTick() {
  if (!_checkRateLimiter.TryCapturePerformAction() || _uiController->IsScreenOpen<WaitingScreen>() ||
      _uiController->IsScreenOpen<PreloaderScreen>()) {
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
  }
  Connect(*_socialSocket);
}

void SocketsWatcher::Connect(SocketServiceBase& socket) {
  if (socket.IsDisconnected()) {
    Start(socket.ConnectAsync());
  }
}

void SocketsWatcher::Require(SocketServiceBase& socket) {
  if (socket.IsConnected()) {
    if (_lostSince) {
      if (ConnectionLostPopup::Complete(*_uiController)) {
        LogInfo("[SocketsWatcher] ConnectionLostPopup closed | {0}", StateOfAll());
      }
      _lostSince.reset();
    }
    return;
  }
  double now = Loop::Current().RealTime.Now();
  if (!_lostSince) {
    _lostSince = now;
  } else if (now - *_lostSince > SecondsBeforeNotify && now - _lastChange > SecondsBeforeNotify) {
    if (ConnectionLostPopup::Show(*_uiController)) {
      LogInfo("[SocketsWatcher] Reconnect happened | {0}", StateOfAll());
      ConnectionLost.Raise();
    }
  }
  Connect(socket);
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
