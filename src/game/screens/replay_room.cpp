/*
 * Runs a replay in a scope of its own, which holds the table and its screen. Open leaves the
 * lobby, begins the scope, and creates the table before the screen. Close merely queues CloseNow,
 * which ends the scope and brings the lobby back.
 */
#include "replay_room.h"

#include "engine/core/loop.h"
#include "engine/scene/stage.h"
#include "game_screen_quarn_spectator_room.h"
#include "room/game_room_actions.h"
#include "runtime/app_runtime_config.h"
#include "runtime/igame_room_scope.h"
#include "ui/framework/screens_controller.h"

namespace client {

class WaitingScreen;

ReplayRoom::ReplayRoom() {
  _screens->ScreenOpened.Add(this, [this](ScreenBase*) {
    if (_room && (_uiController->IsScreenOpen<LobbyScreen>() || _uiController->IsScreenOpen<WaitingScreen>())) {
      Close();
    }
  });
}

void ReplayRoom::Open(data::QuarnGameReplayData replay) {
  if (_config->Environment().Game != Game::Quarn) {
    LogWarning("Can't open the replay of a card game in Domino");
    return;
  }
  if (_room || _roomActions->IsInGame()) {
    LogWarning("Can't open the replay, because a table is already open");
    return;
  }
  _uiController->PopScreen<LobbyScreen>();
  _uiController->PopScreen<PreloaderScreen>();
  _room = &_scopes->BeginReplay();
  auto& roomUiController = _room->Get<IUIController>();
  roomUiController.CreateGameTable();
  auto* screen = roomUiController.PushScreen<GameScreen_Quarn_SpectatorRoom>();
  screen->GetStage().LayOut();  // the hands need the width of the table
  screen->Initialize(std::move(replay));
}

void ReplayRoom::Close() {
  // The weak reference covers the case that this service is destroyed before the frame ends.
  Loop::Current().RunAtFrameEnd([self = WeakRef<ReplayRoom>(this)] {
    if (self) {
      self->CloseNow();
    }
  });
}

void ReplayRoom::CloseNow() {
  // Close may be called several times in a frame. Once the first callback has ended the scope, the
  // later ones find no room and don't push another lobby.
  if (_room) {
    _scopes->End(_room);
    _uiController->PushScreen<LobbyScreen>();
  }
}

}  // namespace client
