#pragma once

#include "data/replay.h"
#include "engine/core/random.h"
#include "game_screen.h"

namespace client {

class ReplayRoom;

/// Shows a game that was written down, step by step or in its own time, with the eyes of any of its players.
class GameScreen_Quarn_SpectatorRoom final : public GameScreen<data::QuarnGame> {
 public:
  GameScreen_Quarn_SpectatorRoom();

  /// Begins with the first step, and waits there.
  void Initialize(data::QuarnGameReplayData replay);

  void OnUpdate() override;

 private:
  Task<bool> Exit() override;

  void ResetReplay();
  void ShowStep(std::size_t step);
  void SkipState();
  void ChangeSpeed();
  void ChangePersonView();

  /// Begins the table anew, as it is after the present step.
  void ResetGameWithActiveState();
  void ShowActiveRoomUpdate();
  void ShowProgress();
  void SetPaused(bool isPaused);
  bool HasNextStep() const { return _activeRoomUpdateIndex + 1 < _replay.RoomUpdates.size(); }

  Inject<ReplayRoom> _replayRoom;
  Inject<GameRoomUpdateProcessor<data::QuarnGame>> _differences;
  Inject<ProcessingGameActionsQueue> _steps;
  Inject<PresentedRoomDataModelOf<data::QuarnGame>> _presented;
  Inject<RoomDataModelOf<data::QuarnGame>> _model;
  Child<Button> _previousState{"previousState"};
  Child<Button> _nextState{"nextState"};
  Child<Button> _skipState{"skipState"};
  Child<Text> _pauseIcon{"pauseIcon"};
  Child<Text> _replayStateProgress{"replayStateProgress"};
  Child<Text> _speedMultiplier{"speedMultiplier"};
  Setting<std::vector<int>> _speedMultipliers{"speedMultipliers", {1}};
  const std::string _gameId = NewId();
  data::QuarnGameReplayData _replay;
  std::size_t _activeRoomUpdateIndex = 0;
  std::int64_t _personViewPlayerId = 0;
  double _lastRoomUpdateDrawnTime = 0;
  std::size_t _speedMultiplierIndex = 0;
  int _lastNumber = 0;  // of an update
  bool _isPaused = true;
};

}  // namespace client
