#pragma once

#include "engine/ui/controls.h"
#include "game/room/base_game_screen.h"
#include "game/room/room_state_actions_handler.h"

namespace client {

class BaseGameActions;
class ComponentLifecycleService;
class ConfigsKeeper;
class GameRoomActions;
class GameSocketService;
class ProcessingGameActionsQueue;
template <class Game>
class GameRoomUpdateProcessor;

/// What surrounds a table. It presents each update when the table has come so far, and holds the table while the
/// results are shown.
template <class Game>
class GameScreen : public BaseGameScreen, public IRoomStateActionsHandler<Game> {
 public:
  void OnCreate() override;
  void OnRemove() override;
  HandleBackButtonResult HandleBackButton() override;

  void OnNewRoomUpdateData(const RoomUpdate<Game>& update) override { _presentedRoom->SetRoomUpdateData(update); }
  void OnGameResults(const RoomUpdate<Game>& update) override;

 protected:
  void Setup() override;

 private:
  void OnPresentedRoomDataUpdated();
  void UpdateApplicationFocus();
  Task<> Ready();
  void Exit();

  Inject<BaseGameActions> _gameActions;
  Inject<GameRoomActions> _roomActions;
  Inject<GameRoomUpdateProcessor<Game>> _processor;
  Inject<GameSocketService> _gameSocket;
  Inject<ComponentLifecycleService> _lifecycle;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<ProcessingGameActionsQueue> _queue;
  Inject<RoomDataModelOf<Game>> _room;
  Inject<PresentedRoomDataModelOf<Game>> _presentedRoom;
  Child<Button> _exit{"exit"};
  Child<Button> _ready{"ready"};
  Child<Node> _waiting{"waiting"};
};

class GameScreen_Quarn_LobbyRoom final : public GameScreen<data::QuarnGame> {};
class GameScreen_Domino_LobbyRoom final : public GameScreen<data::DominoGame> {};

}  // namespace client
