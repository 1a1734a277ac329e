#include "replay_room.h"

#include "engine/scene/stage.h"
#include "game/room/game_room_actions.h"
#include "game/room/room_state_service.h"
#include "game_screen_quarn_spectator_room.h"
#include "runtime/igame_room_scope.h"

namespace client {

class LobbyScreen;
class PreloaderScreen;

void ReplayRoom::Open(data::QuarnGameReplayData replay) {
  if (_room || _roomActions->IsInGame()) {
    LogWarning("A table is open already");
    return;
  }
  _room = &_scopes->BeginReplay();
  auto& uiController = _room->Get<IUIController>();
  uiController.CreateGameTable();
  auto* screen = uiController.PushScreen<GameScreen_Quarn_SpectatorRoom>();
  _uiController->PopScreen<LobbyScreen>();
  _uiController->PopScreen<PreloaderScreen>();
  screen->GetStage().LayOut();  // a hand is as wide as its table
  screen->Initialize(std::move(replay));
}

void ReplayRoom::Close() {
  if (Ref<Scope> room = std::exchange(_room, {})) {
    auto& uiController = room->Get<IUIController>();
    uiController.DeleteGameTable();
    uiController.PopScreen<BaseGameScreen>();
    _roomStateService->SetRoomId("");
    room->Dispose();
    _uiController->PushScreen<LobbyScreen>();
  }
}

}  // namespace client
