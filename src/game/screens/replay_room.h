#pragma once

#include "client.h"
#include "data/replay.h"
#include "engine/core/scope.h"

namespace client {

class AppRuntimeConfig;
class GameRoomActions;
class IGameRoomScope;
class IUIController;
class ScreensController;

/// Opens a table that replays a recorded card game. Closes it when the player navigates elsewhere, for example from a
/// push notification or an invitation.
class ReplayRoom : public Service {
 public:
  ReplayRoom();

  /// Closes the lobby and opens the replay. Does nothing at a table, or in Domino, which can't show cards.
  void Open(data::QuarnGameReplayData replay);

  /// Returns to the lobby. Waits until the end of the frame, because this destroys the table, which the caller may
  /// belong to.
  void Close();

 private:
  void CloseNow();

  Inject<AppRuntimeConfig> _config;
  Inject<GameRoomActions> _roomActions;
  Inject<IGameRoomScope> _scopes;
  Inject<IUIController> _uiController;
  Inject<ScreensController> _screens;
  WeakRef<Scope> _room;
};

}  // namespace client
