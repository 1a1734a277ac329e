#pragma once

#include "bet_slider.h"
#include "table_settings.h"
#include "ui/widgets/currency_widgets.h"
#include "ui/widgets/ui_experiment.h"
#include "util/operation_result.h"

namespace client {

class IGameRoomActions;
class PlayerProfileService;

/// Lets the player choose the bet and the rules, and start a game.
class PlayPanel : public Component {
 public:
  PlayPanel();

  /// Replaces what the play button does. `play` succeeds if the player has joined a table.
  void SetPlayButtonCallback(std::function<Task<OperationResult>()> play) { _playOverride = std::move(play); }

  void OnCreate() override;
  void OnEnable() override;

 private:
  void Refresh();
  void ShowBet(int bet);
  void UpdateAvailableBets();
  int BetAt(std::size_t index) const { return _settings->Config()->Bets.at(index).Bet; }
  Task<> Play();

  Inject<TableSettings> _settings;
  Inject<PlayerProfileService> _playerProfileService;
  Inject<IGameRoomActions> _roomActions;
  Child<CurrencyContainer> _amount{"amount"};
  Child<BetSlider> _betSlider{"betSlider"};
  Child<UIExperiment> _design{"design"};  // each variant is a TableSettingsView
  Child<Node> _playHint{"playHint"};
  Child<Button> _playButton{"play"};
  std::function<Task<OperationResult>()> _playOverride;
  bool _canPlay = true;  // false once the player has tapped the play button, unless joining fails
};

}  // namespace client
