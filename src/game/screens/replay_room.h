#pragma once

#include "client.h"
#include "data/replay.h"
#include "engine/core/scope.h"

namespace client {

class GameRoomActions;
class IGameRoomScope;
class IUIController;
class ScreensController;

/// Opens the table at which a card game is shown again that was written down. It closes when the player goes elsewhere,
/// as a push or an invitation may have it.
class ReplayRoom : public Service {
 public:
  ReplayRoom();

  /// Takes the place of the lobby. Does nothing while the player sits at a table.
  void Open(data::QuarnGameReplayData replay);

  /// Goes back to the lobby, at the end of the frame, as all that is at the table ends with it.
  void Close();

 private:
  void End();

  Inject<GameRoomActions> _roomActions;
  Inject<IGameRoomScope> _scopes;
  Inject<IUIController> _uiController;
  Inject<ScreensController> _screens;
  Ref<Scope> _room;
};

}  // namespace client
