#pragma once

#include "game_screen.h"

namespace client {

class TournamentSeriesActions;

/// The screen shown while the player is at a tournament table. Players who have won can continue immediately, or watch
/// the others finish.
class GameScreen_Quarn_TournamentRoom final : public GameScreen<data::QuarnGame> {
 public:
  using Update = RoomUpdate<data::QuarnGame>;

  GameScreen_Quarn_TournamentRoom();

  /// False during a game, and while any result except a defeat is shown.
  bool IsSocialNotificationAllowed() const override;

  void OnTableCreatedOrReset(const Update& update) override;
  void OnGameplayEntered(const Update&) override {}  // there is no pot in a tournament
  void OnPlayerWin(const Update& update) override;
  void OnGameResults(const Update& update) override;

 private:
  void ShowResults(const Update& update, bool isOverForAll);
  Task<> ExitAfterResultsClosed(WeakRef<ScreenBase> resultsScreen);
  Task<> ExitAfterDelay();
  Task<> ContinueToNextStage();

  Event<>& OpenHeader() override;
  void CloseHeader() override;
  void OpenWaitingScreen() override;
  std::string GetTablePresetId(const data::RoomUpdateData& update) const override;

  Inject<TournamentSeriesActions> _series;
  Child<Button> _continueButton{"continue"};
  bool _areResultsShown = false;  // for this stage
};

}  // namespace client
