#include "game_table_domino.h"

#include "domino_game_tiles_input_controller.h"
#include "domino_presets_service.h"
#include "domino_table_player_seat.h"
#include "room/delayable_action_queue.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

namespace {

/// Or else the line was blocked.
bool HasAnybodyNoTiles(const data::RoomUpdateDataOf<data::DominoGame>& update) {
  return std::ranges::any_of(update.GetSpecificPlayers(),
                             [](const auto* player) { return player->GameData && player->GameData->IsHandEmpty(); });
}

}  // namespace

void GameTable_Domino::OnCreate() {
  ConnectTiles();
  _processor->RoomStateActionsHandlers.Add(this);
  _processor->DominoRoomStateActionsHandlers.Add(this);
  GameTableOf::OnCreate();
}

void GameTable_Domino::ConnectTiles() {
  const std::vector<PlayerTilesZone*>& zones = _tiles->OpponentsZones();
  for (std::size_t i = 0; i < std::min(zones.size(), _seats->Seats().size()); ++i) {
    static_cast<DominoTablePlayerSeat*>(_seats->Seats()[i])->SetTilesZone(*zones[i]);
  }
  _tiles->RoundAnnounced.Add(_announcer, &DominoTextEventAnnouncer::ShowRoundNumber);
  _tiles->RoundAnnouncementCancelled.Add(_announcer, &DominoTextEventAnnouncer::Cancel);
  _tiles->TableZone().MovePendingChanged.Add(_prompt, &DominoUserActionPrompt::SetMovePending);
  _tiles->TableZone().EndsSumChanged.Add(this, [this](int sum) { _endCount->SetText(std::to_string(sum)); });
  auto* input = _tiles->GetNode().Find<DominoGameTilesInputController>();
  input->ParentTileSelectionChanged.Add(_prompt, &DominoUserActionPrompt::SetParentTileSelectionActive);
  input->PlayerTileInputBegan.Add(this, [this] { _scoreTable->Hide(); });
  _tiles->BoneyardZone().Opened.Add(_scoreTable, &ScoreTable::Hide);  // for it needs the room
  input->TableTouched.Add(_scoreTable, &ScoreTable::Touch);
  _scoreTable->OpenChanged.Add(this, [this] {
    _sidePanel->GetNode().SetIndex(_tiles->GetNode().Index());  // they change places, so that the line covers no score
  });
  input->PlayerAnyInputBegan.Add(this, [this] {
    if (_scoreResults) {
      _scoreResults->Cancel();  // which ends them, too
    }
  });
}

void GameTable_Domino::OnTableCreatedOrReset(const Update& update) {
  _roundResultsTable->HideResults();
  if (update->GameData) {
    if (update->IsInGame()) {
      _sidePanel->Set("HidePanel", false);
    }
    _scoreTable->SetScore(update->GameData->Teams);
  }
}

void GameTable_Domino::Announce(const std::string& key, SoundType sound, float seconds) {
  _announcer->Show(key);
  _sounds->Play(sound);
  _queue->AccumulateDelay(seconds, this, [this] {
    if (_announcer->IsShowing()) {
      _announcer->Cancel();
      _sounds->Stop();
    }
  });
}

void GameTable_Domino::OnRoundEnded(const Update& update) {
  constexpr float Seconds = 1.25f;
  if (!HasAnybodyNoTiles(*update)) {
    Announce("ui.game_table.text.blocked", SoundType::DominoBlockingRoundEnd, Seconds);
  }
}

/// Where a round is not the whole game.
void GameTable_Domino::OnPostRoundEnded(const Update& update) {
  constexpr float Seconds = 1;
  const data::DominoSettings* settings = _room->GameSettings();
  if (settings && settings->Mode != data::DominoGameMode::Classic && HasAnybodyNoTiles(*update)) {
    Announce("ui.game_table.text.round_over", SoundType::DominoOnRoundEnd, Seconds);
  }
}

void GameTable_Domino::OnTeamScored(int score, int teamNumber, bool roundEnded, std::optional<int> syncScore) {
  float seconds = _dominoPresets->TilesMovementPresets.ScoreAnimationLength;
  if (score > 0) {
    _scoreTable->AddScore(score, teamNumber, roundEnded, syncScore);
    _queue->AccumulateDelay(seconds, this, [this] { _scoreTable->SkipScoreAnimation(); });
  } else {
    Announce("ui.game_table.text.no_score", SoundType::DominoNoScore, seconds);
  }
}

void GameTable_Domino::OnScoreResultsShown() {
  _sidePanel->Set("HidePanel", true);
  _scoreTable->Hide();
  _roundResultsTable->ShowResults();
  _scoreResults = _queue->GetCurrentActionCancellationTokenSource();
  _queue->AccumulateDelay(_roundResultsTime, this, [this] { EndScoreResults(); });
  _endOfScoreResults = Play().Wait(_roundResultsTime).Then([this] { EndScoreResults(); });
}

void GameTable_Domino::EndScoreResults() {
  if (std::exchange(_scoreResults, std::nullopt)) {
    _endOfScoreResults.Kill();
    _roundResultsTable->HideResults();
    _scoreTable->ForceHide();
  }
}

void GameTable_Domino::OnPresentedRoomDataUpdated() {
  GameTableOf::OnPresentedRoomDataUpdated();
  const RoomUpdate<data::DominoGame>& update = _presentedRoom->RoomUpdateData();
  bool isPlaying = update && update->GameData && !update->IsGameOver();
  _boneyard->SetActive(isPlaying);
  _endCounter->SetActive(isPlaying && _room->GameSettings()->Mode == data::DominoGameMode::AllFives);
  _scoreTable->SetActive(update && update->GameData);
  if (update) {
    _scoreTable->UpdateData(*update);
  }
  if (isPlaying) {
    auto left = std::ranges::count(update->GameData->Boneyard, false, &data::DominoBoneyardSlotSchema::IsEmpty);
    _boneyardCount->SetText(std::to_string(left));
  }
}

}  // namespace client
