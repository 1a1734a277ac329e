/*
 * Declares a screen that keeps no copy of the game's state. What it shows comes from the injected
 * room model and player profile, and the player's choices leave through BaseGameActions. Its other
 * members are the widgets that are rewritten on each refresh.
 */
#pragma once

#include "data/room_update.h"
#include "engine/ui/controls.h"
#include "state_screen.h"
#include "ui/widgets/currency_widgets.h"
#include "ui/widgets/localized_text.h"

namespace client {

// Forward declarations are enough here, since these types appear only inside Inject. The .cpp file
// includes their headers.
class BaseGameActions;
class GameScreenTutorialProcessor;
class GameSpecificPresetsService;
class PlayerProfileService;
class RoomDataModel;

/// The screen where players confirm that they are ready, or propose a higher bet.
class CheckingStateScreen : public StateScreen {
 public:
  void OnCreate() override;
  void OnRemove() override;

 private:
  /// The player's options and choices.
  struct PlayerStatus {
    // Enables the ready button, and the raise button if the balance suffices. GetPlayerStatus sets
    // exactly one of these four flags in each status it returns.
    bool canAnswer = false;
    bool isReady = false;
    // Covers those who accepted a higher bet as well as the player who proposed it.
    bool isRaising = false;
    bool isAskedToRaise = false;  // has to respond to a higher bet
  };

  static std::optional<PlayerStatus> GetPlayerStatus(data::LobbyRoomPlayerState state);

  void Refresh();
  void ShowBets(const data::RoomUpdateData& update);
  // `self` has to be the object that `update` holds, not a copy, because it is recognised by its
  // address.
  void ShowWaitingText(const data::RoomUpdateData& update, const data::RoomUpdatePlayerData& self);
  void Show(const PlayerStatus& status, bool canPay);
  // Runs on each full refresh, so it may ask for a dialog that is already open, or close one that
  // isn't.
  void UpdateRaiseBetDialog(bool shouldShow, bool canPay);
  Task<> ConfirmReady();
  Task<> RaiseBet();

  Inject<BaseGameActions> _gameActions;
  Inject<GameSpecificPresetsService> _presets;
  Inject<GameScreenTutorialProcessor> _tutorial;
  Inject<PlayerProfileService> _playerProfileService;
  Inject<RoomDataModel> _room;
  Child<Button> _readyButton{"ready"};
  Child<Node> _readyButtonHint{"readyButtonHint"};
  Child<Button> _raiseBetButton{"raiseBetButton"};
  Child<Node> _raiseBetContainer{"raiseBetContainer"};
  Child<Node> _readyLabel{"readyLabel"};
  Child<Node> _raiseBetLabel{"raiseBetLabel"};
  Child<Node> _betContainer{"betAmount"};
  Child<CurrencyContainer> _bet{"bet"};
  Child<CurrencyContainer> _raisedBet{"raiseBet"};
  Child<LocalizedText> _waitingForPlayers{"waitingForPlayers"};
};

}  // namespace client
