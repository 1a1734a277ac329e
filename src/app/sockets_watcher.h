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
class SocialSocketService;
class SocketServiceBase;

/// Keeps the hubs connected that belong to what the player does, and closes the others. Says so when that takes long.
class SocketsWatcher : public Service, public IConnectionWatcher {
 public:
  void OnStart() override;
  void OnPostTick() override;

 private:
  static constexpr double SecondsBeforeNotify = 3;

  void Require(SocketServiceBase& socket);
  void Connect(SocketServiceBase& socket);
  bool IsWayBlocked() const;
  void TellWhetherLost(bool isLost);  // after a while
  Task<> AskWhy();
  std::string StateOfAll() const;
  std::string Times() const;  // that have passed, for the log

  Inject<GameSocketService> _gameSocket;
  Inject<SocialSocketService> _socialSocket;
  Inject<LobbySocketService> _lobbySocket;
  Inject<IUIController> _uiController;
  Inject<AnalService> _analService;
  Inject<AuthServerMethods> _authServerMethods;
  Inject<ComponentLifecycleService> _lifecycle;
  Inject<IGameRoomActions> _gameRoomActions;
  Inject<PlayerProfileService> _profile;
  const std::vector<SocketServiceBase*> _sockets = Scope::Current().GetAll<SocketServiceBase>();
  RateLimiter _checkRateLimiter{1};
  bool _hasAskedWhy = false;  // since the last connection

  // In real time.
  std::optional<double> _lostSince;  // that a hub is missing
  double _lastFocusTime = -SecondsBeforeNotify;
  double _lastPauseTime = -SecondsBeforeNotify;
  double _lastConnectionLostPopupTime = 0;
};

}  // namespace client
