#pragma once

#include "players/badge/player_info_component.h"
#include "ui/framework/dialog_base.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

class BaseGameActions;
class RoomDataModel;

/// The dialog that asks the player to accept a higher bet proposed by another player. Closes when the proposal ends.
class RaiseBetDialog : public DialogBase {
 public:
  void OnCreate() override;
  void OnStart() override { _readiness->Set("IsShow", true); }  // whoever proposes a higher bet is ready

  /// `isInteractable` is false if the player can't afford the higher bet.
  void SetAcceptButtonInteractable(bool isInteractable);

  /// Closing the dialog declines the proposal.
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
  Child<CurrencyContainer> _raisedBet{"raiseBet"};
  Child<Button> _declineButton{"decline"};
  Child<Button> _acceptButton{"accept"};
  bool _canAccept = true;
  bool _hasAnswered = false;
};

}  // namespace client
