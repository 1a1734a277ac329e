#pragma once

#include "data/room_update.h"
#include "engine/ui/controls.h"
#include "state_screen.h"
#include "ui/widgets/currency_widgets.h"
#include "ui/widgets/localized_text.h"

namespace client {

class BaseGameActions;
class GameScreenTutorialProcessor;
class GameSpecificPresetsService;
class PlayerProfileService;
class RoomDataModel;

/// All say that they are ready, or that they would like to play for more.
class CheckingStateScreen : public StateScreen {
 public:
  void OnCreate() override;
  void OnRemove() override;

 private:
  /// What the player can do, and what he has done.
  struct Look {
    bool canAnswer = false;
    bool isReady = false;
    bool isRaising = false;
    bool isAsked = false;  // whether to play for more
  };

  static std::optional<Look> LookOf(data::LobbyRoomPlayerState state);

  void Refresh();
  void Show(const Look& look, bool canPay);
  void ShowRaiseBetDialog(bool isShown, bool canPay);
  Task<> Ready();
  Task<> RaiseBet();

  Inject<BaseGameActions> _gameActions;
  Inject<GameSpecificPresetsService> _presets;
  Inject<GameScreenTutorialProcessor> _tutorial;
  Inject<PlayerProfileService> _playerProfileService;
  Inject<RoomDataModel> _room;
  Child<Button> _ready{"ready"};
  Child<Node> _readyButtonHint{"readyButtonHint"};
  Child<Button> _raiseBetButton{"raiseBetButton"};
  Child<Node> _raiseBetContainer{"raiseBetContainer"};
  Child<Node> _readyLabel{"readyLabel"};
  Child<Node> _raiseBetLabel{"raiseBetLabel"};
  Child<Node> _betAmount{"betAmount"};
  Child<CurrencyContainer> _bet{"bet"};
  Child<CurrencyContainer> _raiseBet{"raiseBet"};
  Child<LocalizedText> _waitingForPlayers{"waitingForPlayers"};
};

}  // namespace client
