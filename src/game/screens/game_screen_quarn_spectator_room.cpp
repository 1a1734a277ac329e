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
  Child<Button>("changePersonView")->Clicked.Add(this, &GameScreen_Quarn_SpectatorRoom::ChangePersonView);
  _previousState->Clicked.Add(this, [this] { ShowStep(_activeRoomUpdateIndex - 1); });
  _nextState->Clicked.Add(this, [this] { ShowStep(_activeRoomUpdateIndex + 1); });
  _skipState->Clicked.Add(this, &GameScreen_Quarn_SpectatorRoom::SkipState);
}

void GameScreen_Quarn_SpectatorRoom::Initialize(data::QuarnGameReplayData replay) {
  _replay = std::move(replay);
  BaseGameScreen::Initialize();
  ResetReplay();
}

Task<bool> GameScreen_Quarn_SpectatorRoom::Exit() {
  _replayRoom->Close();
  co_return true;
}

void GameScreen_Quarn_SpectatorRoom::ResetReplay() {
  SetPaused(true);
  _personViewPlayerId = _replay.RoomUpdates.front().Players.front().Id;
  _activeRoomUpdateIndex = 0;
  ResetGameWithActiveState();
}

void GameScreen_Quarn_SpectatorRoom::ResetGameWithActiveState() {
  _steps->Clear(true);
  _presented->ClearRoomUpdateData();
  _model->ClearModel();
  _model->UpdateRoomSettings(CreateRoomSettings(_replay.GameSettings));
  _model->SetSelfPlayerId(_personViewPlayerId);
  ShowActiveRoomUpdate();
}

void GameScreen_Quarn_SpectatorRoom::ShowActiveRoomUpdate() {
  if (_steps->Any()) {
    _steps->CancelDelays();  // at a high speed, so that the table keeps up
  }
  _lastRoomUpdateDrawnTime = Loop::Current().RealTime.Now();
  auto update = std::make_shared<const data::LobbyRoom<data::QuarnGame>::Update>(
      MakeReplayUpdate(_replay, _activeRoomUpdateIndex, _gameId, ++_lastNumber));
  _model->UpdateRoomData(update);
  _differences->FindRoomUpdateStateDifference(update, _model->LastRoomUpdateData());
  ShowProgress();
}

void GameScreen_Quarn_SpectatorRoom::ShowProgress() {
  _replayStateProgress->SetText(fmt::format("{}/{}", _activeRoomUpdateIndex + 1, _replay.RoomUpdates.size()));
  _previousState->SetInteractable(_activeRoomUpdateIndex > 0);
  _nextState->SetInteractable(HasNextStep());
  _skipState->SetInteractable(HasNextStep());
}

void GameScreen_Quarn_SpectatorRoom::SetPaused(bool isPaused) {
  _isPaused = isPaused;
  _pauseIcon->SetText(isPaused ? "▶️" : "⏸️");
}

/// Cards fly forward alone: a step back begins the table anew.
void GameScreen_Quarn_SpectatorRoom::ShowStep(std::size_t step) {
  bool isBack = step < _activeRoomUpdateIndex;
  SetPaused(true);
  _activeRoomUpdateIndex = step;
  isBack ? ResetGameWithActiveState() : ShowActiveRoomUpdate();
}

/// The table follows with the next step that is shown.
void GameScreen_Quarn_SpectatorRoom::SkipState() {
  SetPaused(true);
  ++_activeRoomUpdateIndex;
  ShowProgress();
}

void GameScreen_Quarn_SpectatorRoom::ChangeSpeed() {
  _speedMultiplierIndex = (_speedMultiplierIndex + 1) % _speedMultipliers->size();
  _speedMultiplier->SetText(std::to_string((*_speedMultipliers)[_speedMultiplierIndex]));
}

void GameScreen_Quarn_SpectatorRoom::ChangePersonView() {
  const std::vector<data::GameReplayPlayer>& players = _replay.RoomUpdates[_activeRoomUpdateIndex].Players;
  if (players.empty()) {  // a step may have been written without them
    return;
  }
  auto present = std::ranges::find(players, _personViewPlayerId, &data::GameReplayPlayer::Id);
  bool hasNext = present != players.end() && std::next(present) != players.end();
  _personViewPlayerId = (hasNext ? std::next(present) : players.begin())->Id;
  ResetGameWithActiveState();
}

void GameScreen_Quarn_SpectatorRoom::OnUpdate() {
  if (_isPaused || !HasNextStep()) {
    return;
  }
  auto timeOf = [this](std::size_t step) { return _replay.RoomUpdates[step].ActionTimestamp; };
  auto milliseconds = (timeOf(_activeRoomUpdateIndex + 1) - timeOf(_activeRoomUpdateIndex)) /
                      (*_speedMultipliers)[_speedMultiplierIndex];
  if (Loop::Current().RealTime.Now() - _lastRoomUpdateDrawnTime > static_cast<double>(milliseconds) / 1000) {
    ++_activeRoomUpdateIndex;
    ShowActiveRoomUpdate();
  }
}

}  // namespace client
