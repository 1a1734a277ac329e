/*
 * Works out how a game ended for one player and presents it. GetGameOverState reduces the list of
 * results to a single state, which then selects both the title and the sound. SetGameOverRoomState
 * shows these with the table and starts the timer that closes the screen. From then until
 * OnRemove, RoomStateService is told that results are on display.
 */
#include "game_over_screen.h"

#include "room/room_state_service.h"
#include "services/player/player_profile_service.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "util/text_helper.h"

namespace client {

GameOverState GetGameOverState(const data::GameOverData<data::PlayerResultData>& gameOver, std::int64_t playerId) {
  const std::vector<data::PlayerResultData> results =
      gameOver.PlayerResults.value_or(std::vector<data::PlayerResultData>());
  auto ownResult = std::ranges::find(results, playerId, &data::PlayerResultData::Id);
  // Also the case if the game came without any results.
  if (ownResult == results.end()) {
    return GameOverState::Results;
  }
  auto isOwnPlaceOrWorse = [&](const data::PlayerResultData& result) { return result.Place >= ownResult->Place; };
  // The count includes the player, so 1 means that nobody is level or behind. With places 1, 2 and
  // 3, the third player has lost. With 1, 2 and 2, neither of the last two is alone, and the
  // checks below decide.
  bool isAloneInLastPlace = std::ranges::count_if(results, isOwnPlaceOrWorse) == 1;
  if (isAloneInLastPlace) {
    return GameOverState::Defeat;
  }
  if (ownResult->Type == data::PlayerGameResultType::Win) {
    return GameOverState::Victory;
  }
  // A draw needs both the game and the player's own result to say so. A player who lost but came
  // second of three gets Results.
  bool isDraw = gameOver.Outcome == data::GameOverOutcome::Draw && ownResult->Type == data::PlayerGameResultType::Draw;
  return isDraw ? GameOverState::Draw : GameOverState::Results;
}

SoundType GetGameOverSound(GameOverState state) {
  switch (state) {
    case GameOverState::Victory:
      return SoundType::GameOverScreenVictory;
    case GameOverState::Defeat:
      return SoundType::GameOverScreenDefeat;
    // Results shares the sound of a draw.
    default:
      return SoundType::GameOverScreenDraw;
  }
}

void GameOverScreenComponents::Show(GameOverState state) {
  _background->SetActive(true);
  _title->Show(state);
}

bool GameOverScreenComponents::TryShowTimeout(const data::RoomUpdateData& update, std::int64_t playerId) {
  // Has to be a named copy, because value_or returns a new vector and the iterator below points
  // into it.
  const std::vector<data::BasePlayerGameResult> results =
      update.PlayerGameResults().value_or(std::vector<data::BasePlayerGameResult>());
  auto timeoutResult =
      std::ranges::find(results, data::PlayerGameResultType::Timeout, &data::BasePlayerGameResult::Type);
  bool isTimeout = timeoutResult != results.end();
  _timeoutMessage->SetActive(isTimeout);
  if (isTimeout && timeoutResult->Id == playerId) {
    _timeoutMessage->SetText("ui.game_table.text.own_timeout");
  } else if (isTimeout) {
    const data::RoomUpdatePlayerData* player = update.GetPlayerRoomDataById(timeoutResult->Id);
    // Without escaping, markup in a name would act on the message. If the update no longer has the
    // player, the name is left empty.
    _timeoutMessage->SetText("ui.game_table.text.timeout", {player ? EscapeMarkup(player->Name) : ""});
  }
  return isTimeout;
}

void GameOverScreen_LobbyRoom::SetGameOverRoomState(const data::RoomUpdateData& update) {
  // A later update must not replay the sound, rebuild the table or start a second timer.
  if (!update.GameOver || _isShowing) {
    return;
  }
  _isShowing = true;
  const data::GameOverData<data::PlayerResultData>& gameOver = *update.GameOver;
  std::int64_t selfPlayerId = _playerProfileService->PlayerProfile().Id;
  GameOverState state = GetGameOverState(gameOver, selfPlayerId);
  // Reset in OnRemove and not after the delay, because the screen can also be closed early.
  _roomStateService->SetResultsState(true);
  _components->Show(state);
  _sounds->Play(GetGameOverSound(state));
  _playersTable->SetData(gameOver.PlayerResults.value_or(std::vector<data::PlayerResultData>()), selfPlayerId);
  bool isTimeout = _components->TryShowTimeout(update, selfPlayerId);
  Start(CloseAfterDelay(isTimeout ? _timeoutDuration : _screenDuration));
}

Task<> GameOverScreen_LobbyRoom::CloseAfterDelay(float seconds) {
  co_await Delay(seconds);
  Close();
}

void GameOverScreen_LobbyRoom::OnRemove() {
  _roomStateService->SetResultsState(false);
  BaseGameOverScreen::OnRemove();
}

}  // namespace client
