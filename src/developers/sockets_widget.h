/*
 * Declares a widget that refreshes every half second and pairs three injected socket services with
 * a panel and a status text each.
 */
#pragma once

#include "debug_widget.h"
#include "engine/scene/graphics.h"

namespace client {

// Forward declarations keep the hub headers out of this one; the source file includes them because
// it needs the complete types.
class GameSocketService;
class LobbySocketService;
class SocialSocketService;
class SocketServiceBase;

/// Shows whether the hubs are connected.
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

}  // namespace client
