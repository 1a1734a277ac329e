#pragma once

#include "game_screen.h"
#include "state_screen.h"

namespace client {

class GameSpecificPresetsService;

/// Shown while a tournament table waits for opponents. Uses the colours of the tournament's city, and shows a timer.
class TournamentWaitingPlayersScreen : public StateScreen {
 public:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  void Refresh();

  Inject<GameSpecificPresetsService> _presets;
  Inject<RoomDataModel> _room;
  Child<LocalizedText> _waitingPlayersText{"waitingPlayersText"};
  Child<Text> _timer{"timer"};
  Children<Box> _loaderRings{"loaderRings"};
  std::string _cityId;
  double _startTime = 0;
  int _shownSeconds = -1;
};

}  // namespace client
