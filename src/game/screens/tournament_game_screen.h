#pragma once

#include "competitions/cities/city_views.h"
#include "game_screen.h"
#include "game_screen_header.h"
#include "state_screens.h"

namespace client {

class GameSpecificPresetsService;
class TournamentSeriesActions;

/// The table of a stage waits for rivals, in the colours of the city, and tells how long.
class TournamentWaitingPlayersScreen : public StateScreen {
 public:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  void Refresh();

  Inject<GameSpecificPresetsService> _presets;
  Inject<RoomDataModel> _room;
  Child<Text> _timer{"timer"};
  Children<Box> _loaderRings{"loaderRings"};
  std::string _cityId;
  double _startTime = 0;
  int _shownSeconds = -1;
};

/// The strip above the table of a stage: the buttons, how far the series has come, its prize and the rules.
class QuarnTournamentGameScreenHeader : public ScreenBase {
 public:
  Event<>& ExitButtonClicked() { return _buttons->ExitClicked; }

  void OnCreate() override;

  /// Never goes on to the table below.
  HandleBackButtonResult HandleBackButton() override;

 private:
  void Refresh();

  Inject<RoomDataModelOf<data::QuarnGame>> _room;
  Inject<PresentedRoomDataModelOf<data::QuarnGame>> _presentedRoom;
  Child<GameScreenHeaderButtons> _buttons{"buttons"};
  Child<SeriesProgressContainer> _seriesProgress{"seriesProgress"};
  Child<Text> _reward{"reward"};
  Child<Text> _rules{"rules"};
};

/// What surrounds the table of a stage.
class GameScreen_Quarn_TournamentRoom final : public GameScreen<data::QuarnGame> {
 public:
  void OnGameplayEntered(const RoomUpdate<data::QuarnGame>&) override {}  // the stakes are no secret
  void OnPlayerWin(const RoomUpdate<data::QuarnGame>& update) override { OnGameResults(update); }
  void OnGameResults(const RoomUpdate<data::QuarnGame>& update) override;

 private:
  Event<>& OpenHeader() override;
  void CloseHeader() override;
  void OpenWaitingScreen() override;
  std::string GetTableStyle(const data::RoomUpdateData& update) const override;
  Task<bool> Exit() override;

  Inject<TournamentSeriesActions> _series;
};

}  // namespace client
