#pragma once

#include "client.h"
#include "engine/core/scope.h"
#include "net/hubs/iconnection_watcher.h"
#include "util/rate_limiter.h"

namespace client {

class AnalService;
class AuthServerMethods;
class ComponentLifecycleService;
class GameSocketService;
class IGameRoomActions;
class IUIController;
class LobbySocketService;
class PlayerProfileService;
class RoomTransitions;
class SocialSocketService;
class SocketServiceBase;

/// Connects the hubs that the current screen needs, and closes the others. Shows a popup if connecting takes too long.
class SocketsWatcher : public Service, public IConnectionWatcher {
 public:
  void OnStart() override;
  void OnPostTick() override;

 private:
  static constexpr double SecondsBeforeNotify = 3;

  void ConnectAndUpdatePopupForCurrentScreen();
  void ConnectAndUpdatePopup(SocketServiceBase& socket);
  void ConnectIfDisconnected(SocketServiceBase& socket);
  bool IsAnyConnectionLost() const;
  void UpdateConnectionLostPopup(bool isLost);  // shows the popup after SecondsBeforeNotify
  void ShowConnectionLost();
  void HideConnectionLost();
  Task<> CheckPlayerStatus();
  std::string DescribeSockets() const;
  std::string DescribeTimes() const;  // for the log

  Inject<GameSocketService> _gameSocket;
  Inject<SocialSocketService> _socialSocket;
  Inject<LobbySocketService> _lobbySocket;
  Inject<IUIController> _uiController;
  Inject<AnalService> _analytics;
  Inject<AuthServerMethods> _authServerMethods;
  Inject<ComponentLifecycleService> _lifecycle;
  Inject<IGameRoomActions> _gameRoomActions;
  Inject<PlayerProfileService> _profile;
  Inject<RoomTransitions> _roomTransitions;
  const std::vector<SocketServiceBase*> _sockets = Scope::Current().GetAll<SocketServiceBase>();
  RateLimiter _checkRateLimiter{1};
  bool _hasCheckedPlayerStatus = false;  // since the last connection

  // Times on the real-time clock.
  std::optional<double> _lostSince;  // empty while connected
  double _lastFocusChangeTime = -SecondsBeforeNotify;
  double _lastPauseOrResumeTime = -SecondsBeforeNotify;
  double _lastConnectionLostPopupTime = 0;
};

}  // namespace client
