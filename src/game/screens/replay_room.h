#pragma once

#include "client.h"
#include "data/replay.h"
#include "engine/core/scope.h"

namespace client {

class GameRoomActions;
class IGameRoomScope;
class IUIController;
class RoomStateService;

/// Opens the table at which a card game is shown again that was written down.
class ReplayRoom : public Service {
 public:
  /// Takes the place of the lobby. Does nothing while the player sits at a table.
  void Open(data::QuarnGameReplayData replay);

  /// Goes back to the lobby.
  void Close();

 private:
  Inject<GameRoomActions> _roomActions;
  Inject<IGameRoomScope> _scopes;
  Inject<IUIController> _uiController;
  Inject<RoomStateService> _roomStateService;
  Ref<Scope> _room;
};

}  // namespace client
