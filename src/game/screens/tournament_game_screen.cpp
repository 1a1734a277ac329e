#include "tournament_game_screen.h"

#include "quarn_tournament_game_screen_header.h"
#include "room/tournament_series_actions.h"
#include "state_screen.h"
#include "tournament_game_over_screen.h"
#include "tournament_stage.h"
#include "tournament_waiting_players_screen.h"

namespace client {

namespace {

/// Whether there may be another stage.
bool LeadsOn(const TournamentStage& stage) {
  using enum data::StageStatus;
  return stage.StageStatus == StageWon || stage.StageStatus == StageDraw || stage.StageStatus == StageDefeated;
}

}  // namespace

Event<>& GameScreen_Quarn_TournamentRoom::OpenHeader() {
  return _uiController->PushScreen<QuarnTournamentGameScreenHeader>()->ExitButtonClicked();
}

void GameScreen_Quarn_TournamentRoom::CloseHeader() { _uiController->PopScreen<QuarnTournamentGameScreenHeader>(); }

void GameScreen_Quarn_TournamentRoom::OpenWaitingScreen() { OpenStateScreen<TournamentWaitingPlayersScreen>(); }

std::string GameScreen_Quarn_TournamentRoom::GetTableStyle(const data::RoomUpdateData& update) const {
  const TournamentStage* stage = StageOf(&update);
  return stage ? stage->CityId : "";
}

GameScreen_Quarn_TournamentRoom::GameScreen_Quarn_TournamentRoom() {
  _continueButton->Clicked.Add(this, &GameScreen_Quarn_TournamentRoom::LeaveTheOthers);
}

/// This screen goes, too, unless the server keeps the player here.
Task<> GameScreen_Quarn_TournamentRoom::LeaveTheOthers() {
  _continueButton->SetActive(false);
  co_await _series->ExitRoomAndContinueTournament();
  _continueButton->SetActive(true);
}

bool GameScreen_Quarn_TournamentRoom::IsSocialNotificationAllowed() const {
  using enum data::StageStatus;
  auto* results = dynamic_cast<const GameOverScreen_Quarn_TournamentRoom*>(StateScreen());
  return results ? results->Status() == StageDefeated || results->Status() == StageDefeatedWithoutOptions
                 : StateScreen() != nullptr;
}

/// After a break the game that this player has finished may still go on.
void GameScreen_Quarn_TournamentRoom::OnTableCreatedOrReset(const Update& update) {
  if (!update->IsGameOver()) {
    _areResultsShown = false;
    _continueButton->SetActive(false);
  }
}

void GameScreen_Quarn_TournamentRoom::OnPlayerWin(const Update& update) {
  const TournamentStage* stage = StageOf(update.get());
  _continueButton->SetActive(stage && stage->StageStatus == data::StageStatus::StageWon);
  ShowResults(update, false);
}

/// Who has won before the others has seen his own already.
void GameScreen_Quarn_TournamentRoom::OnGameResults(const Update& update) {
  _continueButton->SetActive(false);
  const TournamentStage* stage = StageOf(update.get());
  if (!_areResultsShown) {
    ShowResults(update, true);
  } else if (stage && LeadsOn(*stage)) {
    Start(_series->ContinueTournament());
  } else {
    Start(LeaveAfter({}));
  }
}

void GameScreen_Quarn_TournamentRoom::ShowResults(const Update& update, bool isOverForAll) {
  if (const TournamentStage* stage = StageOf(update.get())) {
    _areResultsShown = true;
    HideReactions();
    auto* screen = OpenStateScreen<GameOverScreen_Quarn_TournamentRoom>();
    screen->SetGameOverRoomState(*stage, isOverForAll);
    LandWinnings();
    HoldQueueFor(screen);
    if (isOverForAll && !LeadsOn(*stage)) {
      Start(LeaveAfter(screen));
    }
  }
}

/// The server sends the player away. Nobody stays because that got lost.
Task<> GameScreen_Quarn_TournamentRoom::LeaveAfter(Ref<ScreenBase> results) {
  constexpr double Patience = 3;
  while (results) {
    co_await NextFrame();
  }
  do {
    co_await Delay(Patience);
  } while (!co_await Exit());
}

}  // namespace client
