#include "tournament_game_screen.h"

#include <fmt/format.h>

#include "game/room/delayable_action_queue.h"
#include "game/room/tournament_series_actions.h"
#include "services/configs/presets_service.h"
#include "tournament_game_over_screen.h"
#include "util/text_helper.h"

namespace client {

namespace {

using Update = data::TournamentRoomUpdateData<data::QuarnGame>;

const Update* StageOf(const data::RoomUpdateData* update) { return dynamic_cast<const Update*>(update); }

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
    _timer->SetText(fmt::format("{:02}:{:02}", seconds / 60, seconds % 60));
  }
}

void TournamentWaitingPlayersScreen::Refresh() {
  const Update* stage = StageOf(_room->RoomUpdateData());
  if (!stage || std::exchange(_cityId, stage->CityId) == stage->CityId) {
    return;
  }
  const data::TablePreset& table = _presets->GamePresets.GetTablePreset(_cityId);
  for (std::size_t i = 0; i < _loaderRings.size(); ++i) {
    float share = static_cast<float>(i) / static_cast<float>(_loaderRings.size());
    _loaderRings[i]->SetFill(Mix(table.WaitingColor, table.WaitingEndColor, share));
  }
}

// QuarnTournamentGameScreenHeader

void QuarnTournamentGameScreenHeader::OnCreate() {
  _room->Updated.Add(this, &QuarnTournamentGameScreenHeader::Refresh);
  _presentedRoom->Updated.Add(this, &QuarnTournamentGameScreenHeader::Refresh);
  Refresh();
}

HandleBackButtonResult QuarnTournamentGameScreenHeader::HandleBackButton() {
  _buttons->PressExit();
  return HandleBackButtonResult::Block;
}

void QuarnTournamentGameScreenHeader::Refresh() {
  constexpr std::size_t MaxLength = 6;
  const RoomUpdate<data::QuarnGame>& update = _room->SpecificRoomUpdateData();
  const auto* player = update ? update->GetPlayerGameDataById(_room->SelfPlayerId().value_or(0)) : nullptr;
  _buttons->ShowExit(!player || player->IsGameFinished());
  const Update* stage = StageOf(_presentedRoom->GeneralRoomUpdateData());
  if (stage) {
    _seriesProgress->SetSeriesProgress(stage->ToSeriesProgress(), stage->StagesCount);
    _reward->SetText("<sprite=16> " + std::to_string(stage->PointsReward) + "  " +
                     ToShortCurrencyString(stage->BetReward, MaxLength));
  }
  if (const data::QuarnSettings* settings = _room->GameSettings()) {
    _rules->SetText(
        fmt::format("<sprite=18 tint> {} <sprite name={} tint>", settings->DeckSize,
                    settings->Mode == data::QuarnGameMode::Transferring ? "mode_transition" : "mode_common"));
  }
}

// GameScreen_Quarn_TournamentRoom

Event<>& GameScreen_Quarn_TournamentRoom::OpenHeader() {
  return _uiController->PushScreen<QuarnTournamentGameScreenHeader>()->ExitButtonClicked();
}

void GameScreen_Quarn_TournamentRoom::CloseHeader() { _uiController->PopScreen<QuarnTournamentGameScreenHeader>(); }

void GameScreen_Quarn_TournamentRoom::OpenWaitingScreen() { OpenStateScreen<TournamentWaitingPlayersScreen>(); }

std::string GameScreen_Quarn_TournamentRoom::GetTableStyle(const data::RoomUpdateData& update) const {
  const Update* stage = StageOf(&update);
  return stage ? stage->CityId : "";
}

Task<bool> GameScreen_Quarn_TournamentRoom::Exit() { return _series->ExitToCities(); }

/// They come a second time when all others have finished, too.
void GameScreen_Quarn_TournamentRoom::OnGameResults(const RoomUpdate<data::QuarnGame>& update) {
  if (const Update* stage = StageOf(update.get())) {
    auto* screen = OpenStateScreen<GameOverScreen_Quarn_TournamentRoom>();
    screen->SetGameOverRoomState(*stage);
    HoldQueueUntil([screen = Ref<ScreenBase>(screen)] { return !screen || screen->IsLeaving(); });
  }
}

}  // namespace client
