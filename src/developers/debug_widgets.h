#pragma once

#include "client.h"
#include "engine/scene/graphics.h"

namespace client {

class AppRuntimeConfig;
class GameSocketService;
class LobbySocketService;
class OffersService;
class SocialSocketService;
class SocketServiceBase;

/// A part of the console that shows how something is, and looks again from time to time.
class DebugWidget : public Component {
 public:
  void OnEnable() override { UpdateStates(); }
  void OnUpdate() override;

 protected:
  explicit DebugWidget(double seconds) : _seconds(seconds) {}

  virtual void UpdateStates() = 0;

 private:
  const double _seconds;
  double _lastUpdate = 0;
};

/// Whether the hubs are connected.
class SocketsWidget : public DebugWidget {
 public:
  SocketsWidget() : DebugWidget(0.5) {}

 private:
  void UpdateStates() override;
  static void Show(const SocketServiceBase& hub, Box& panel, Text& status);

  Inject<LobbySocketService> _lobby;
  Inject<SocialSocketService> _social;
  Inject<GameSocketService> _game;
  Child<Box> _lobbyPanel{"lobby"};
  Child<Box> _socialPanel{"social"};
  Child<Box> _gamePanel{"game"};
  Child<Text> _lobbyStatus{"lobbyStatus"};
  Child<Text> _socialStatus{"socialStatus"};
  Child<Text> _gameStatus{"gameStatus"};
};

/// What the offers wait for.
class OffersWidget : public DebugWidget {
 public:
  OffersWidget() : DebugWidget(1) {}

 private:
  void UpdateStates() override;

  Inject<OffersService> _offers;
  Child<Text> _queueSize{"queueSize"};
  Child<Text> _processing{"processing"};
  Child<Text> _popupCooldown{"popupCooldown"};
  Child<Text> _cycleCooldown{"cycleCooldown"};
};

/// Which game is played on which servers.
class GameEnvironmentWidget : public DebugWidget {
 public:
  GameEnvironmentWidget() : DebugWidget(5) {}

 private:
  void UpdateStates() override;

  Inject<AppRuntimeConfig> _config;
  Child<Text> _gameName{"gameName"};
  Child<Text> _gameEnvironment{"gameEnvironment"};
};

}  // namespace client
