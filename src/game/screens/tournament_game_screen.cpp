#include "tournament_game_screen.h"

#include <fmt/format.h>

#include "game/room/delayable_action_queue.h"
#include "game/room/tournament_series_actions.h"
#include "services/configs/presets_service.h"
#include "tournament_game_over_screen.h"
#include "util/text_helper.h"

namespace client {

namespace {

using Stage = data::TournamentRoomUpdateData<data::QuarnGame>;

const Stage* StageOf(const data::RoomUpdateData* update) { return dynamic_cast<const Stage*>(update); }

/// Whether there may be another stage.
bool LeadsOn(const Stage& stage) {
  using enum data::StageStatus;
  return stage.StageStatus == StageWon || stage.StageStatus == StageDraw || stage.StageStatus == StageDefeated;
}

}  // namespace

// TournamentWaitingPlayersScreen

void TournamentWaitingPlayersScreen::OnCreate() {
  _startTime = Loop::Current().RealTime.Now();
  _room->Updated.Add(this, &TournamentWaitingPlayersScreen::Refresh);
  Refresh();
}

void TournamentWaitingPlayersScreen::OnUpdate() {
  int seconds = static_cast<int>(Loop::Current().RealTime.Now() - _startTime);
  if (std::exchange(_shownSeconds, seconds) != seconds) {
    _timer->SetText(fmt::format("{:02}:{:02}", seconds / 60 % 60, seconds % 60));
  }
}

void TournamentWaitingPlayersScreen::Refresh() {
  const Stage* stage = StageOf(_room->RoomUpdateData());
  if (!stage || std::exchange(_cityId, stage->CityId) == stage->CityId) {
    return;
  }
  const data::TablePreset& table = _presets->GamePresets.GetTablePreset(_cityId);
  for (std::size_t i = 0; i < _loaderRings.size(); ++i) {
    float share = static_cast<float>(i) / static_cast<float>(_loaderRings.size());
    Colour colour = Mix(table.WaitingColor, table.WaitingEndColor, share);
    _loaderRings[i]->SetFill(colour);
    _waitingPlayersText->SetColour(colour);
  }
}

// QuarnTournamentGameScreenHeader

void QuarnTournamentGameScreenHeader::OnCreate() {
  _room->Updated.Add(this, &QuarnTournamentGameScreenHeader::Refresh);
  Refresh();
}

HandleBackButtonResult QuarnTournamentGameScreenHeader::HandleBackButton() {
  _buttons->PressExit();
  return HandleBackButtonResult::Block;
}

void QuarnTournamentGameScreenHeader::Refresh() {
  constexpr std::size_t MaxLength = 3;
  const RoomUpdate<data::QuarnGame>& update = _room->SpecificRoomUpdateData();
  const auto* player = update ? update->GetPlayerGameDataById(_room->SelfPlayerId().value_or(0)) : nullptr;
  _buttons->ShowExit(!player || player->IsGameFinished());
  if (const Stage* stage = StageOf(update.get())) {
    ShowColours(_presets->GamePresets.GetTablePreset(stage->CityId));
    _seriesProgress->SetSeriesProgress(stage->ToSeriesProgress(), stage->StagesCount);
    _reward->SetText("<sprite=17> " + ToShortString(stage->PointsReward, MaxLength) + "  " +
                     ToShortCurrencyString(stage->BetReward, MaxLength));
  }
  if (const data::QuarnSettings* settings = _room->GameSettings()) {
    _rules->SetText(DescribeQuarnRules(*settings, *_configsKeeper));
  }
}

void QuarnTournamentGameScreenHeader::ShowColours(const data::TablePreset& table) {
  _background->SetFill(table.HeaderBackgroundColor);
  _reward->SetColour(table.HeaderTextColor);
  _rules->SetColour(table.HeaderTextColor);
  _rewardLabel->SetColour(table.HeaderDarkerTextColor);
  _rulesLabel->SetColour(table.HeaderDarkerTextColor);
}

// GameScreen_Quarn_TournamentRoom

Event<>& GameScreen_Quarn_TournamentRoom::OpenHeader() {
  return _uiController->PushScreen<QuarnTournamentGameScreenHeader>()->ExitButtonClicked();
}

void GameScreen_Quarn_TournamentRoom::CloseHeader() { _uiController->PopScreen<QuarnTournamentGameScreenHeader>(); }

void GameScreen_Quarn_TournamentRoom::OpenWaitingScreen() { OpenStateScreen<TournamentWaitingPlayersScreen>(); }

std::string GameScreen_Quarn_TournamentRoom::GetTableStyle(const data::RoomUpdateData& update) const {
  const Stage* stage = StageOf(&update);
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

void GameScreen_Quarn_TournamentRoom::OnTableCreatedOrReset(const Update&) {
  _areResultsShown = false;
  _continueButton->SetActive(false);
}

void GameScreen_Quarn_TournamentRoom::OnPlayerWin(const Update& update) {
  const Stage* stage = StageOf(update.get());
  _continueButton->SetActive(stage && stage->StageStatus == data::StageStatus::StageWon);
  ShowResults(update, false);
}

/// Who has won before the others has seen his own already.
void GameScreen_Quarn_TournamentRoom::OnGameResults(const Update& update) {
  _continueButton->SetActive(false);
  const Stage* stage = StageOf(update.get());
  if (!_areResultsShown) {
    ShowResults(update, true);
  } else if (stage && LeadsOn(*stage)) {
    core::Start(_series->ContinueTournament());
  } else {
    Start(LeaveAfter({}));
  }
}

void GameScreen_Quarn_TournamentRoom::ShowResults(const Update& update, bool isOverForAll) {
  if (const Stage* stage = StageOf(update.get())) {
    _areResultsShown = true;
    HideReactions();
    auto* screen = OpenStateScreen<GameOverScreen_Quarn_TournamentRoom>();
    screen->SetGameOverRoomState(*stage, isOverForAll);
    HoldQueueUntil([screen = Ref<ScreenBase>(screen)] { return !screen || screen->IsLeaving(); });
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
