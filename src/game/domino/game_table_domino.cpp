/*
 * Turns room events into what the table shows around the tiles. OnCreate links the tile zones,
 * prompt, headline and score table, then registers for the room's actions. During a round, the
 * handlers start a score animation or a headline and add a matching delay to the action queue,
 * with a callback that cuts the effect short if the delay is skipped. The round results replace
 * the side panel until a timer or a skip hides them, and the next round brings the panel back.
 */
#include "game_table_domino.h"

#include "domino_game_tiles_input_controller.h"
#include "domino_presets_service.h"
#include "domino_table_player_seat.h"
#include "room/delayable_action_queue.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "ui/framework/screens_controller.h"

namespace client {

namespace {

/// False if the round was blocked, which means that it ended because nobody could play.
bool HasAnyEmptyHand(const data::RoomUpdateDataOf<data::DominoGame>& update) {
  // A player without game data doesn't count as having an empty hand.
  return std::ranges::any_of(update.GetSpecificPlayers(),
                             [](const auto* player) { return player->GameData && player->GameData->IsHandEmpty(); });
}

}  // namespace

void GameTable_Domino::OnCreate() {
  const std::vector<PlayerTilesZone*>& zones = _tileController->OpponentZones();
  // Seats and zones are paired by index up to the end of the shorter list: with three zones and
  // four seats, the last seat gets no zone.
  for (std::size_t i = 0; i < std::min(zones.size(), _seats->Seats().size()); ++i) {
    static_cast<DominoTablePlayerSeat*>(_seats->Seats()[i])->SetTilesZone(*zones[i]);
  }
  ConnectTileController();
  ConnectInputController();
  _processor->RoomStateActionsHandlers.Add(this);
  _processor->DominoRoomStateActionsHandlers.Add(this);
  GameTableOf::OnCreate();  // last, because it shows the players in the seats, which need their zones for this
}

void GameTable_Domino::ConnectTileController() {
  _tileController->RoundAnnounced.Add(_announcer, &DominoTextEventAnnouncer::ShowRoundNumber);
  _tileController->RoundAnnouncementCancelled.Add(_announcer, &DominoTextEventAnnouncer::Cancel);
  _tileController->TableZone().MovePendingChanged.Add(_prompt, &DominoUserActionPrompt::SetMovePending);
  _tileController->TableZone().EndsSumChanged.Add(this, [this](int sum) { _endsSum->SetText(std::to_string(sum)); });
  _tileController->BoneyardZone().Opened.Add(_scoreTable, &ScoreTable::Hide);  // the boneyard needs the space
  _scoreTable->OpenChanged.Add(this, &GameTable_Domino::MovePanelPastTiles);
}

/// Swaps the drawing order of the side panel and the tiles, so that tiles don't cover the open score table.
void GameTable_Domino::MovePanelPastTiles() {
  // Opening and closing both come here, and neither sets a fixed order. It therefore relies on
  // OpenChanged being raised once per change; an extra call would swap the two back.
  int drawingIndexOfTiles = _tileController->GetNode().Index();
  _sidePanel->GetNode().SetIndex(drawingIndexOfTiles);
}

void GameTable_Domino::ConnectInputController() {
  auto* input = _tileController->GetNode().Find<DominoGameTilesInputController>();
  input->ParentTileSelectionChanged.Add(_prompt, &DominoUserActionPrompt::SetParentTileSelectionActive);
  input->PlayerTileInputBegan.Add(this, [this] { _scoreTable->Hide(); });
  input->TableTouched.Add(_scoreTable, &ScoreTable::HandleTouch);
  input->PlayerAnyInputBegan.Add(this, [this] {
    if (_scoreResultsCancellation) {
      _scoreResultsCancellation->Cancel();  // ends the delay, which hides the results
    }
  });
}

void GameTable_Domino::OnTableCreatedOrReset(const Update& update) {
  _roundResultsTable->HideResults();
  if (update->GameData) {
    // Outside a game, the panel stays as it is, but the score is still set.
    if (update->IsInGame()) {
      ShowSidePanel();
    }
    _scoreTable->SetScore(update->GameData->Teams);
  }
}

void GameTable_Domino::ShowSidePanel() {
  _sidePanel->Set("HidePanel", false);
  _scoreTable->Hide();  // a tap may have opened it while it was invisible
}

void GameTable_Domino::Announce(const std::string& key, SoundType sound, float seconds) {
  _announcer->Show(key);
  _sounds->Play(sound);
  _queue->AccumulateDelay(seconds, this, /*skip=*/[this] {
    // The skip may come after the headline has ended by itself. Then there is nothing to cancel,
    // and the sound is left alone.
    if (_announcer->IsShowing()) {
      _announcer->Cancel();
      _sounds->Stop();
    }
  });
}

void GameTable_Domino::OnRoundEnded(const Update& update) {
  constexpr float AnnouncementSeconds = 1.25f;
  if (!HasAnyEmptyHand(*update)) {
    Announce("ui.game_table.text.blocked", SoundType::DominoBlockingRoundEnd, AnnouncementSeconds);
  }
}

void GameTable_Domino::OnPostRoundEnded(const Update& update) {
  constexpr float AnnouncementSeconds = 1;
  const data::DominoSettings* settings = _room->GameSettings();
  // For the same update, this condition and the one in OnRoundEnded exclude each other: a blocked
  // round is announced there, a round with an empty hand here. In Classic mode, or without
  // settings, an empty hand gets no headline.
  if (settings && settings->Mode != data::DominoGameMode::Classic && HasAnyEmptyHand(*update)) {
    Announce("ui.game_table.text.round_over", SoundType::DominoOnRoundEnd, AnnouncementSeconds);
  }
}

void GameTable_Domino::OnTeamScored(int score, int teamNumber, bool roundEnded, std::optional<int> serverTotal) {
  float seconds = _dominoPresets->TilesMovementPresets.ScoreAnimationLength;
  // A score of 15 goes to the score table, while 0 gets only a headline. Both take the same time,
  // so the queue is delayed equally.
  if (score > 0) {
    _scoreTable->AddScore(score, teamNumber, roundEnded, serverTotal);
    _queue->AccumulateDelay(seconds, this, /*skip=*/[this] { _scoreTable->SkipScoreAnimation(); });
  } else {
    Announce("ui.game_table.text.no_score", SoundType::DominoNoScore, seconds);
  }
}

void GameTable_Domino::OnScoreResultsShown() {
  _screens->CloseDialogs(/*shouldBlockTaps=*/true);  // they would cover the results
  _sidePanel->Set("HidePanel", true);
  _scoreTable->Hide();
  _roundResultsTable->ShowResults();
  // Must be set before the results can be hidden, because HideScoreResults returns early without
  // it. It also lets the player's input end the delay.
  _scoreResultsCancellation = _queue->GetCurrentActionCancellationTokenSource();
  // Hide the results after this time, or earlier if the delay is skipped.
  _queue->AccumulateDelay(_roundResultsTime, this, /*skip=*/[this] { HideScoreResults(); });
  _scoreResultsTimer = Play().Wait(_roundResultsTime).Then([this] { HideScoreResults(); });
}

void GameTable_Domino::HideScoreResults() {
  // The timer and the skip callback both lead here. Whichever comes second finds the source
  // already reset, so the results are hidden only once.
  bool areResultsShown = _scoreResultsCancellation.has_value();
  if (!areResultsShown) {
    return;
  }
  _scoreResultsCancellation.reset();
  // After a skip, the timer would otherwise keep running, and could hide the results of a later
  // call too early.
  _scoreResultsTimer.Kill();
  _roundResultsTable->HideResults();
  _scoreTable->ForceHide();  // also fades it in again
}

void GameTable_Domino::OnPresentedRoomDataUpdated() {
  GameTableOf::OnPresentedRoomDataUpdated();
  const RoomUpdate<data::DominoGame>& update = _presentedRoom->RoomUpdateData();
  // If this is true, neither the update nor its game data is null, which the boneyard count below
  // depends on.
  bool isPlaying = update && update->GameData && !update->IsGameOver();
  _boneyard->SetActive(isPlaying);
  _endsSumPanel->SetActive(isPlaying && _room->GameSettings()->Mode == data::DominoGameMode::AllFives);
  _scoreTable->SetActive(update && update->GameData);
  if (update) {
    _scoreTable->UpdateData(*update);
  }
  if (isPlaying) {
    // Counts the slots whose IsEmpty is false: 14 slots, 3 of them empty, show "11".
    auto tilesLeft = std::ranges::count(update->GameData->Boneyard, false, &data::DominoBoneyardSlotSchema::IsEmpty);
    _boneyardCount->SetText(std::to_string(tilesLeft));
  }
}

}  // namespace client
