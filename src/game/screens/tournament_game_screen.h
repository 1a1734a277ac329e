#pragma once

#include "game_screen.h"

namespace client {

class TournamentSeriesActions;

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
