#pragma once

#include "engine/ui/controls.h"
#include "ui/framework/screen_base.h"
#include "ui/states/states.h"
#include "ui/widgets/currency_widgets.h"
#include "ui/widgets/localized_text.h"

namespace data {
enum class LobbyRoomPlayerState;
struct RoomUpdateData;
}  // namespace data

namespace client {

class BaseGameActions;
class GameSpecificPresetsService;
class GameScreenTutorialProcessor;
class PlayerProfileService;
class RoomDataModel;
class RoomServerMethods;

/// Lets the owner of a table that only friends can find open it to all.
class RoomPrivateWidget : public Component {
 public:
  void OnCreate() override;

 private:
  void Refresh();
  Task<> SetPrivate(bool isPrivate);

  Inject<RoomDataModel> _room;
  Inject<PlayerProfileService> _playerProfileService;
  InjectLater<RoomServerMethods> _serverMethods;
  Child<Node> _content{"content"};
  Child<Animator> _animator{"animator"};
  Child<Toggle> _toggle{"toggle"};
};

/// What stands in the middle of a table while nobody plays there.
class StateScreen : public ScreenBase {
 public:
  HandleBackButtonResult HandleBackButton() override { return HandleBackButtonResult::PassThrough; }
};

/// There are free seats.
class WaitingPlayersScreen : public StateScreen {};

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

/// Tells for a moment what is in the bank when a game begins.
class BankScreen : public StateScreen {
 public:
  void SetData(std::int64_t bet, int seatsCount);

 private:
  Task<> CloseAfterDelay();

  Setting<float> _screenDuration{"screenDuration", 2.6f};
  Child<Animator> _animator{"animator"};
  Child<States> _seats{"seats"};
  Child<Text> _bankAmount{"bankAmount"};
};

}  // namespace client
