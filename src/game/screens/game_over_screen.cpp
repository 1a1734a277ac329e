#include "game_over_screen.h"

#include <fmt/format.h>

#include "game/room/room_state_service.h"

namespace client {

GameOverScreen_LobbyRoom::GameOverScreen_LobbyRoom() {
  Child<Button>("close")->Clicked.Add(this, [this] { Close(); });
}

void GameOverScreen_LobbyRoom::SetGameOverRoomState(const data::GameOverData<data::PlayerResultData>& gameOver) {
  std::vector<data::PlayerResultData> results = gameOver.PlayerResults.value_or(std::vector<data::PlayerResultData>());
  std::ranges::sort(results, {}, &data::PlayerResultData::Place);
  std::string text;
  for (const data::PlayerResultData& result : results) {
    text += fmt::format("{}. {}: {:+}\n", result.Place, result.Name, result.Revenue);
  }
  _results->SetText(text);
  _roomStateService->SetResultsState(true);
  Start(CloseAfterDelay());
}

Task<> GameOverScreen_LobbyRoom::CloseAfterDelay() {
  co_await Delay(_screenSeconds);
  Close();
}

void GameOverScreen_LobbyRoom::OnRemove() {
  _roomStateService->SetResultsState(false);
  BaseGameOverScreen::OnRemove();
}

}  // namespace client
