#pragma once

#include "client.h"
#include "data/replay.h"
#include "engine/core/scope.h"

namespace client {

class GameRoomActions;
class IGameRoomScope;
class IUIController;
class ScreensController;

/// Opens a table that replays a recorded card game. Closes it when the player navigates elsewhere, for example from a
/// push notification or an invitation.
class ReplayRoom : public Service {
 public:
  ReplayRoom();

  /// Closes the lobby and opens the replay. Does nothing while the player is at a table.
  void Open(data::QuarnGameReplayData replay);

  /// Returns to the lobby. Waits until the end of the frame, because this destroys the table, which the caller may
  /// belong to.
  void Close();

 private:
  void CloseNow();

  Inject<GameRoomActions> _roomActions;
  Inject<IGameRoomScope> _scopes;
  Inject<IUIController> _uiController;
  Inject<ScreensController> _screens;
  WeakRef<Scope> _room;
};

}  // namespace client
