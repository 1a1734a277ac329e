#pragma once

#include "data/game_over.h"
#include "engine/ui/controls.h"
#include "game/room/base_game_screen.h"

namespace client {

class RoomStateService;

/// Who has won a game, and how much. It goes by itself after a while, or at a tap.
class GameOverScreen_LobbyRoom : public BaseGameOverScreen {
 public:
  GameOverScreen_LobbyRoom();

  void SetGameOverRoomState(const data::GameOverData<data::PlayerResultData>& gameOver);

  HandleBackButtonResult HandleBackButton() override { return HandleBackButtonResult::PassThrough; }
  void OnRemove() override;

 private:
  Task<> CloseAfterDelay();

  Inject<RoomStateService> _roomStateService;
  Child<Text> _results{"results"};
  Setting<float> _screenSeconds{"screenSeconds", 3};
};

}  // namespace client
