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
  Child<LocalizedText> _waitingPlayersText{"waitingPlayersText"};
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

  /// While the player's answer is on its way he can't leave.
  void SetExitButtonInteractable(bool isInteractable) { _buttons->SetExitInteractable(isInteractable); }

 private:
  void Refresh();
  void ShowColours(const data::TablePreset& table);

  Inject<ConfigsKeeper> _configsKeeper;
  Inject<GameSpecificPresetsService> _presets;
  Inject<RoomDataModelOf<data::QuarnGame>> _room;
  Child<Box> _background{"background"};
  Child<GameScreenHeaderButtons> _buttons{"buttons"};
  Child<SeriesProgressContainer> _seriesProgress{"seriesProgress"};
  Child<LocalizedText> _rewardLabel{"rewardLabel"};
  Child<Text> _reward{"reward"};
  Child<LocalizedText> _rulesLabel{"rulesLabel"};
  Child<Text> _rules{"rules"};
};

/// What surrounds the table of a stage. Who has won may go on at once, or watch the others to the end.
class GameScreen_Quarn_TournamentRoom final : public GameScreen<data::QuarnGame> {
 public:
  using Update = RoomUpdate<data::QuarnGame>;

  GameScreen_Quarn_TournamentRoom();

  /// Nobody is disturbed who plays, or has won.
  bool IsSocialNotificationAllowed() const override;

  void OnTableCreatedOrReset(const Update& update) override;
  void OnGameplayEntered(const Update&) override {}  // the stakes are no secret
  void OnPlayerWin(const Update& update) override;
  void OnGameResults(const Update& update) override;

 private:
  void ShowResults(const Update& update, bool isOverForAll);
  Task<> LeaveAfter(Ref<ScreenBase> results);
  Task<> LeaveTheOthers();

  Event<>& OpenHeader() override;
  void CloseHeader() override;
  void OpenWaitingScreen() override;
  std::string GetTableStyle(const data::RoomUpdateData& update) const override;

  Inject<TournamentSeriesActions> _series;
  Child<Button> _continueButton{"continue"};
  bool _areResultsShown = false;  // of this stage, once
};

}  // namespace client
