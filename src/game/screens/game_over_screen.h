#pragma once

#include "data/room_update.h"
#include "game_over_players_table.h"
#include "game_over_title.h"
#include "room/base_game_screen.h"

namespace client {

class PlayerProfileService;
class RoomStateService;
class SoundsAndVibrations;

/// How a game has ended for a player. Who alone has the last place has lost, whatever else the server says.
GameOverState GetGameOverState(const data::GameOverData<data::PlayerResultData>& gameOver, std::int64_t playerId);

/// What all screens have that show how a game has ended: the title, in one of its looks, and the shade.
class GameOverScreenComponents : public Component {
 public:
  void Show(GameOverState state);

  /// Says whose time was over, if the game has ended by that. Tells whether it has.
  bool ShowTimeout(const data::RoomUpdateData& update, std::int64_t playerId);

  void SetVictoryTitle(int stage, int stagesCount) { _title->SetVictoryTitle(stage, stagesCount); }

 private:
  Child<Node> _background{"background"};
  Child<GameOverTitle> _title{"title"};
  Child<LocalizedText> _timeout{"timeout"};
};

/// Who has won a game at a table of the lobby, and how much. It goes by itself after a while, or at a tap.
class GameOverScreen_LobbyRoom : public BaseGameOverScreen {
 public:
  /// Shows the result of a game, once.
  void SetGameOverRoomState(const data::RoomUpdateData& update);

  HandleBackButtonResult HandleBackButton() override { return HandleBackButtonResult::PassThrough; }
  void OnRemove() override;

 private:
  Task<> CloseAfterDelay(float seconds);

  Inject<PlayerProfileService> _playerProfileService;
  Inject<RoomStateService> _roomStateService;
  Inject<SoundsAndVibrations> _sounds;
  Child<GameOverScreenComponents> _components{"components"};
  Child<GameOverPlayersTable> _playersTable{"players"};
  Setting<float> _screenDuration{"screenDuration", 3};
  Setting<float> _timeoutDuration{"timeoutDuration", 6};  // with more to read
  bool _isShowing = false;
};

}  // namespace client
