#pragma once

#include "players/badge/player_info_component.h"
#include "ui/framework/dialog_base.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

class BaseGameActions;
class RoomDataModel;

/// Somebody at the table would like to play for more. It goes when nobody does any longer.
class RaiseBetDialog : public DialogBase {
 public:
  void OnCreate() override;
  void OnStart() override { _readiness->Set("IsShow", true); }

  /// Whether the player has enough for that.
  void SetAcceptButtonInteractable(bool isInteractable);

  /// Whoever closes the question does not want to.
  void Close() override;

 private:
  void Refresh();
  Task<> Answer(Task<bool> (BaseGameActions::*answer)());
  void UpdateButtons();

  Inject<BaseGameActions> _gameActions;
  Inject<RoomDataModel> _room;
  Child<PlayerInfoComponent> _playerInfo{"playerInfo"};
  Child<Animator> _readiness{"readiness"};
  Child<CurrencyContainer> _currentBet{"currentBet"};
  Child<CurrencyContainer> _raiseBet{"raiseBet"};
  Child<Button> _decline{"decline"};
  Child<Button> _accept{"accept"};
  bool _canAccept = true;
  bool _hasAnswered = false;
};

}  // namespace client
