#include "tournament_game_screen.h"

#include "quarn_tournament_game_screen_header.h"
#include "room/tournament_series_actions.h"
#include "state_screen.h"
#include "tournament_game_over_screen.h"
#include "tournament_stage.h"
#include "tournament_waiting_players_screen.h"

namespace client {

namespace {

/// True if the series can continue after this stage. `StageDefeated` means that the player can try again.
bool CanSeriesContinue(const TournamentStage& stage) {
  using enum data::StageStatus;
  return stage.StageStatus == StageWon || stage.StageStatus == StageDraw || stage.StageStatus == StageDefeated;
}

bool HasWonStage(const GameScreen_Quarn_TournamentRoom::Update& update) {
  const TournamentStage* stage = AsTournamentStage(update.get());
  return stage && stage->StageStatus == data::StageStatus::StageWon;
}

}  // namespace

Event<>& GameScreen_Quarn_TournamentRoom::OpenHeader() {
  return _uiController->PushScreen<QuarnTournamentGameScreenHeader>()->ExitButtonClicked();
}

void GameScreen_Quarn_TournamentRoom::CloseHeader() { _uiController->PopScreen<QuarnTournamentGameScreenHeader>(); }

void GameScreen_Quarn_TournamentRoom::OpenWaitingScreen() { OpenStateScreen<TournamentWaitingPlayersScreen>(); }

std::string GameScreen_Quarn_TournamentRoom::GetTablePresetId(const data::RoomUpdateData& update) const {
  const TournamentStage* stage = AsTournamentStage(&update);
  return stage ? stage->CityId : "";
}

GameScreen_Quarn_TournamentRoom::GameScreen_Quarn_TournamentRoom() {
  _continueButton->Clicked.Add(this, &GameScreen_Quarn_TournamentRoom::ContinueToNextStage);
}

/// Leaves the table while the others are still playing. If that succeeds, this screen closes. Otherwise, the player can
/// try again.
Task<> GameScreen_Quarn_TournamentRoom::ContinueToNextStage() {
  _continueButton->SetActive(false);
  co_await _series->ExitRoomAndContinueTournament();
  _continueButton->SetActive(true);
}

bool GameScreen_Quarn_TournamentRoom::IsSocialNotificationAllowed() const {
  using enum data::StageStatus;
  auto* resultsScreen = dynamic_cast<const GameOverScreen_Quarn_TournamentRoom*>(StateScreen());
  if (resultsScreen) {
    return resultsScreen->Status() == StageDefeated || resultsScreen->Status() == StageDefeatedWithoutOptions;
  }
  return StateScreen() != nullptr;  // null during a game
}

/// Resets the results for a new game, but keeps them if the player reconnects after finishing the current one.
void GameScreen_Quarn_TournamentRoom::OnTableCreatedOrReset(const Update& update) {
  if (!update->IsGameOver()) {
    _areResultsShown = false;
  }
  _continueButton->SetActive(!update->GameOver && HasWonStage(update));
}

void GameScreen_Quarn_TournamentRoom::OnPlayerWin(const Update& update) {
  _continueButton->SetActive(HasWonStage(update));
  ShowResults(update, /*isOverForAll=*/false);
}

/// Called when the game is over for all players. If the local player won earlier, they have already seen their results.
void GameScreen_Quarn_TournamentRoom::OnGameResults(const Update& update) {
  _continueButton->SetActive(false);
  const TournamentStage* stage = AsTournamentStage(update.get());
  if (!_areResultsShown) {
    ShowResults(update, /*isOverForAll=*/true);
  } else if (stage && CanSeriesContinue(*stage)) {
    Start(_series->ContinueTournament());
  } else {
    Start(ExitAfterDelay());
  }
}

void GameScreen_Quarn_TournamentRoom::ShowResults(const Update& update, bool isOverForAll) {
  const TournamentStage* stage = AsTournamentStage(update.get());
  if (!stage) {
    return;
  }
  _areResultsShown = true;
  CloseDialogsAndReactions();
  auto* screen = OpenStateScreen<GameOverScreen_Quarn_TournamentRoom>();
  screen->SetGameOverRoomState(*stage, isOverForAll);
  ShowHiddenIncome();  // only now, because the results screen has to hide the prize of the series first
  HoldQueueUntilClosed(screen);
  if (isOverForAll && !CanSeriesContinue(*stage)) {
    Start(ExitAfterResultsClosed(screen));
  }
}

Task<> GameScreen_Quarn_TournamentRoom::ExitAfterResultsClosed(WeakRef<ScreenBase> resultsScreen) {
  while (resultsScreen) {
    co_await NextFrame();
  }
  co_await ExitAfterDelay();
}

/// Normally, the server removes the player from the room. If the server's message gets lost, the client leaves the room
/// on its own. It does not try this without a connection, because the player would see an error each time.
Task<> GameScreen_Quarn_TournamentRoom::ExitAfterDelay() {
  constexpr double ExitDelaySeconds = 3;
  while (true) {  // until this screen closes
    co_await Delay(ExitDelaySeconds);
    if (!IsConnectionLost()) {
      co_await Exit();
    }
  }
}

}  // namespace client
