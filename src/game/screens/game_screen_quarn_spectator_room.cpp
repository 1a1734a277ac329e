/*
 * Plays a recorded game by feeding its steps into the same room models and update processor that a
 * table uses. _activeRoomUpdateIndex is the current step, and the buttons and the timer in
 * OnUpdate both move it. A step forward adds one update to the existing table, while a step back,
 * a reset or a change of player clears the models and rebuilds the table from the current step.
 * Moving or skipping by hand also pauses the replay.
 */
#include "game_screen_quarn_spectator_room.h"

#include <fmt/format.h>

#include "data/create_room_settings.h"
#include "engine/core/loop.h"
#include "quarn_replay.h"
#include "replay_room.h"
#include "room/delayable_action_queue.h"
#include "room/game_room_update_processor.h"

namespace client {

GameScreen_Quarn_SpectatorRoom::GameScreen_Quarn_SpectatorRoom() {
  Child<Button>("resetReplay")->Clicked.Add(this, &GameScreen_Quarn_SpectatorRoom::ResetReplay);
  Child<Button>("pauseResume")->Clicked.Add(this, [this] { SetPaused(!_isPaused); });
  Child<Button>("changeSpeed")->Clicked.Add(this, &GameScreen_Quarn_SpectatorRoom::ChangeSpeed);
  Child<Button>("changePersonView")->Clicked.Add(this, &GameScreen_Quarn_SpectatorRoom::SwitchViewedPlayer);
  // The index is unsigned, so 0 - 1 would wrap to a huge step. UpdateProgress prevents this by
  // disabling the button at the first step.
  _previousStepButton->Clicked.Add(this, [this] { ShowStep(_activeRoomUpdateIndex - 1); });
  _nextStepButton->Clicked.Add(this, [this] { ShowStep(_activeRoomUpdateIndex + 1); });
  _skipStepButton->Clicked.Add(this, &GameScreen_Quarn_SpectatorRoom::SkipStep);
}

// The replay is stored first because ResetReplay reads it. It needs at least one step, and the
// first step must have a player, whose view is shown at the start.
void GameScreen_Quarn_SpectatorRoom::Initialize(data::QuarnGameReplayData replay) {
  _replay = std::move(replay);
  BaseGameScreen::Initialize();
  ResetReplay();
}

Task<> GameScreen_Quarn_SpectatorRoom::Exit() {
  _replayRoom->Close();
  co_return;
}

void GameScreen_Quarn_SpectatorRoom::ResetReplay() {
  SetPaused(true);
  _personViewPlayerId = _replay.RoomUpdates.front().Players.front().Id;
  _activeRoomUpdateIndex = 0;
  ResetGameWithActiveState();
}

// The order matters. Old actions are cleared first, so that they don't play on the rebuilt table.
// The settings and the viewed player are set before the update is shown, because listeners such as
// the header read them along with it.
void GameScreen_Quarn_SpectatorRoom::ResetGameWithActiveState() {
  _actionQueue->Clear(/*finishActions=*/true);
  _presentedModel->ClearRoomUpdateData();
  _roomModel->ClearModel();
  _roomModel->UpdateRoomSettings(CreateRoomSettings(_replay.GameSettings));
  _roomModel->SetSelfPlayerId(_personViewPlayerId);
  ShowActiveRoomUpdate();
}

void GameScreen_Quarn_SpectatorRoom::ShowActiveRoomUpdate() {
  if (_actionQueue->Any()) {
    _actionQueue->CancelDelays();  // lets the table keep up at high speeds
  }
  _lastRoomUpdateDrawnTime = Loop::Current().RealTime.Now();
  // Keeps growing even after a step back or a reset, so a step that is shown again gets a new,
  // higher number.
  ++_lastUpdateNumber;
  auto update = std::make_shared<const data::LobbyRoom<data::QuarnGame>::Update>(
      MakeReplayUpdate(_replay, _activeRoomUpdateIndex, _gameId, _lastUpdateNumber));
  _roomModel->UpdateRoomData(update);
  const auto& previousUpdate = _roomModel->LastRoomUpdateData();
  _updateProcessor->FindRoomUpdateStateDifference(update, previousUpdate);  // lets the table show what has changed
  UpdateProgress();
}

void GameScreen_Quarn_SpectatorRoom::UpdateProgress() {
  // Steps are counted from 1 for the viewer: index 0 of 40 steps reads "1/40".
  _replayStateProgress->SetText(fmt::format("{}/{}", _activeRoomUpdateIndex + 1, _replay.RoomUpdates.size()));
  _previousStepButton->SetInteractable(_activeRoomUpdateIndex > 0);
  _nextStepButton->SetInteractable(HasNextStep());
  _skipStepButton->SetInteractable(HasNextStep());
}

void GameScreen_Quarn_SpectatorRoom::SetPaused(bool isPaused) {
  _isPaused = isPaused;
  // The icon shows what a tap will do, not the current state.
  _pauseIcon->SetText(isPaused ? "▶️" : "⏸️");
}

/// Cards can only be animated forwards, so a step back rebuilds the table.
void GameScreen_Quarn_SpectatorRoom::ShowStep(std::size_t step) {
  // Must be computed before the index is overwritten. Going from step 5 to 4 rebuilds the table,
  // and going from 5 to 6 animates the change.
  bool isBackward = step < _activeRoomUpdateIndex;
  SetPaused(true);
  _activeRoomUpdateIndex = step;
  if (isBackward) {
    ResetGameWithActiveState();
  } else {
    ShowActiveRoomUpdate();
  }
}

/// Moves to the next step without updating the table. The table catches up when the step after that is shown.
void GameScreen_Quarn_SpectatorRoom::SkipStep() {
  SetPaused(true);
  ++_activeRoomUpdateIndex;
  UpdateProgress();
}

void GameScreen_Quarn_SpectatorRoom::ChangeSpeed() {
  // Wraps around: with three multipliers, the index goes 0, 1, 2, 0. The list must not be empty.
  _speedMultiplierIndex = (_speedMultiplierIndex + 1) % _speedMultipliers->size();
  _speedMultiplier->SetText(std::to_string((*_speedMultipliers)[_speedMultiplierIndex]));
}

void GameScreen_Quarn_SpectatorRoom::SwitchViewedPlayer() {
  const std::vector<data::GameReplayPlayer>& players = _replay.RoomUpdates[_activeRoomUpdateIndex].Players;
  if (players.empty()) {  // some steps are recorded without players
    return;
  }
  auto currentPlayer = std::ranges::find(players, _personViewPlayerId, &data::GameReplayPlayer::Id);
  // After the last player, or if the viewed player isn't in this step, the view goes to the first
  // player.
  bool hasNextPlayer = currentPlayer != players.end() && std::next(currentPlayer) != players.end();
  auto nextPlayer = hasNextPlayer ? std::next(currentPlayer) : players.begin();
  _personViewPlayerId = nextPlayer->Id;
  ResetGameWithActiveState();
}

void GameScreen_Quarn_SpectatorRoom::OnUpdate() {
  if (_isPaused || !HasNextStep()) {
    return;
  }
  std::int64_t currentStepTime = _replay.RoomUpdates[_activeRoomUpdateIndex].ActionTimestamp;
  std::int64_t nextStepTime = _replay.RoomUpdates[_activeRoomUpdateIndex + 1].ActionTimestamp;
  // Steps recorded 3000 ms apart take 1500 ms at a multiplier of 2. The wait is measured in real
  // time from the last drawn step, so time spent paused counts towards it.
  std::int64_t stepMilliseconds = (nextStepTime - currentStepTime) / (*_speedMultipliers)[_speedMultiplierIndex];
  double secondsSinceStep = Loop::Current().RealTime.Now() - _lastRoomUpdateDrawnTime;
  if (secondsSinceStep > static_cast<double>(stepMilliseconds) / 1000) {
    ++_activeRoomUpdateIndex;
    ShowActiveRoomUpdate();
  }
}

}  // namespace client
