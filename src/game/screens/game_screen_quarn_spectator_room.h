#pragma once

#include "data/replay.h"
#include "engine/core/random.h"
#include "game_screen.h"

namespace client {

class ReplayRoom;

/// The screen that replays a recorded card game, either step by step or continuously, from the perspective of any
/// player.
class GameScreen_Quarn_SpectatorRoom final : public GameScreen<data::QuarnGame> {
 public:
  GameScreen_Quarn_SpectatorRoom();

  /// Shows the first step, and pauses there.
  void Initialize(data::QuarnGameReplayData replay);

  void OnUpdate() override;

 private:
  Task<> Exit() override;

  void ResetReplay();
  void ShowStep(std::size_t step);
  void SkipStep();
  void ChangeSpeed();
  void SwitchViewedPlayer();

  /// Rebuilds the table as it was after the current step.
  void ResetGameWithActiveState();
  void ShowActiveRoomUpdate();
  void UpdateProgress();
  void SetPaused(bool isPaused);
  bool HasNextStep() const { return _activeRoomUpdateIndex + 1 < _replay.RoomUpdates.size(); }

  Inject<ReplayRoom> _replayRoom;
  Inject<GameRoomUpdateProcessor<data::QuarnGame>> _updateProcessor;
  Inject<ProcessingGameActionsQueue> _actionQueue;
  Inject<PresentedRoomDataModelOf<data::QuarnGame>> _presentedModel;
  Inject<RoomDataModelOf<data::QuarnGame>> _roomModel;
  Child<Button> _previousStepButton{"previousState"};
  Child<Button> _nextStepButton{"nextState"};
  Child<Button> _skipStepButton{"skipState"};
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
  int _lastUpdateNumber = 0;  // of the latest update
  bool _isPaused = true;
};

}  // namespace client
