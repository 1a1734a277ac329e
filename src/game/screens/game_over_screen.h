#pragma once

#include "data/room_update.h"
#include "game_over_players_table.h"
#include "game_over_title.h"
#include "room/base_game_screen.h"

namespace client {

class PlayerProfileService;
class RoomStateService;
class SoundsAndVibrations;
enum class SoundType;

/// Returns the outcome of a game for a player. A player who is alone in last place has lost, whatever the reason in
/// `PlayerResultData::Type` is, such as Surrender or Timeout.
GameOverState GetGameOverState(const data::GameOverData<data::PlayerResultData>& gameOver, std::int64_t playerId);

SoundType GetGameOverSound(GameOverState state);

/// The parts common to all game-over screens: the title, the timeout message and the background.
class GameOverScreenComponents : public Component {
 public:
  void Show(GameOverState state);

  /// If the game ended because a player timed out, shows who it was and returns true.
  bool TryShowTimeout(const data::RoomUpdateData& update, std::int64_t playerId);

  void SetVictoryTitle(int stage, int stageCount) { _title->SetVictoryTitle(stage, stageCount); }

 private:
  Child<Node> _background{"background"};
  Child<GameOverTitle> _title{"title"};
  Child<LocalizedText> _timeoutMessage{"timeout"};
};

/// The screen with the results of a game at a lobby table. Closes after a while, or when the player taps it.
class GameOverScreen_LobbyRoom : public BaseGameOverScreen {
 public:
  /// Shows the results. Further calls do nothing.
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
  Setting<float> _timeoutDuration{"timeoutDuration", 6};  // longer, because there is more to read
  bool _isShowing = false;
};

}  // namespace client
