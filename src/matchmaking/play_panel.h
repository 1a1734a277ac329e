#pragma once

#include "bet_slider.h"
#include "table_settings.h"
#include "ui/widgets/currency_widgets.h"
#include "ui/widgets/ui_experiment.h"

namespace client {

class IGameRoomActions;
class PlayerProfileService;

/// Where one says for how much and by which rules one wants to play.
class PlayPanel : public Component {
 public:
  PlayPanel();

  /// What its button does in place of the usual way to a table. It tells whether the player is there.
  void SetPlayButtonCallback(std::function<Task<bool>()> play) { _callback = std::move(play); }

  void OnCreate() override;
  void OnEnable() override;

 private:
  void Refresh();
  void ShowBet(int bet);
  void ShowAvailable();
  int BetAt(std::size_t index) const { return _settings->Config()->Bets.at(index).Bet; }
  Task<> Play();

  Inject<TableSettings> _settings;
  Inject<PlayerProfileService> _playerProfileService;
  Inject<IGameRoomActions> _roomActions;
  Child<CurrencyContainer> _amount{"amount"};
  Child<BetSlider> _stake{"stake"};
  Child<UIExperiment> _design{"design"};  // each is a TableSettingsView
  Child<Node> _playHint{"playHint"};
  Child<Button> _play{"play"};
  std::function<Task<bool>()> _callback;
  bool _isGoing = false;  // to a table
};

}  // namespace client
