/*
 * Derives the whole screen from the latest room update. Refresh finds the local player in it,
 * GetPlayerStatus reduces the player's state to a few flags, and Show and UpdateRaiseBetDialog
 * turn these into buttons, labels and a dialog. This happens on creation and again when the room
 * or the profile changes. The button handlers lock their button and send a request, but the labels
 * change only once an update brings the new state.
 */
#include "checking_state_screen.h"

#include "raise_bet_dialog.h"
#include "room/base_game_actions.h"
#include "room/room_data_model.h"
#include "services/configs/presets_service.h"
#include "services/player/game_screen_tutorial_processor.h"
#include "services/player/player_profile_service.h"
#include "tournament_stage.h"

namespace client {

void CheckingStateScreen::OnCreate() {
  _readyButton->Clicked.Add(this, &CheckingStateScreen::ConfirmReady);
  _raiseBetButton->Clicked.Add(this, &CheckingStateScreen::RaiseBet);
  _room->Updated.Add(this, &CheckingStateScreen::Refresh);
  _playerProfileService->ProfileUpdated.Add(this, &CheckingStateScreen::Refresh);  // the balance may have changed
  Refresh();
}

void CheckingStateScreen::OnRemove() {
  // Refresh returns early once the checking is over and then no longer closes the dialog, so
  // without this line it could stay open over the table.
  _uiController->PopScreen<RaiseBetDialog>();
  StateScreen::OnRemove();
}

/// Returns nothing for states that don't change the screen.
std::optional<CheckingStateScreen::PlayerStatus> CheckingStateScreen::GetPlayerStatus(
    data::LobbyRoomPlayerState state) {
  using enum data::LobbyRoomPlayerState;
  switch (state) {
    case Confirmation:
      return PlayerStatus{.canAnswer = true};
    case Ready:
    // Declining a higher bet counts as being ready for the current one.
    case RaiseBetDecline:
      return PlayerStatus{.isReady = true};
    case RaiseBetInitiate:
    case RaiseBetAccept:
      return PlayerStatus{.isRaising = true};
    case RaiseBetConfirmation:
    // A player who was ready is asked all the same, so the dialog opens in both states.
    case RaiseBetConfirmationButReady:
      return PlayerStatus{.isAskedToRaise = true};
    default:
      // An empty optional, not a PlayerStatus with all flags false, which would make Show hide the
      // buttons and labels.
      return {};
  }
}

/// Does nothing once the game has started, so that the screen fades out unchanged.
void CheckingStateScreen::Refresh() {
  const data::RoomUpdateData* update = _room->RoomUpdateData();
  if (!update || !update->IsCheckingPlayers()) {
    return;
  }
  const data::RoomUpdatePlayerData* self = update->GetPlayerRoomDataById(_room->SelfPlayerId());
  if (!self) {
    return;
  }
  ShowBets(*update);
  ShowWaitingText(*update, *self);
  std::int64_t balance = _playerProfileService->PlayerProfile().Wallet.Chips;
  // Also false if there is no higher bet to propose. With a balance of 1000, a raise to 1000 can
  // be paid, but one to 1001 can't.
  bool canPay = update->BetToRaise && balance >= *update->BetToRaise;
  std::optional<PlayerStatus> status = GetPlayerStatus(self->Status().State);
  if (status) {
    Show(*status, canPay);
  }
  // Unlike Show, this also runs for a state without a status, so that a dialog left from an
  // earlier state is closed.
  UpdateRaiseBetDialog(status && status->isAskedToRaise, canPay);
}

void CheckingStateScreen::ShowBets(const data::RoomUpdateData& update) {
  // The pointer converts to true for a tournament stage, whose bet stays hidden even if it is
  // above zero.
  bool isPaidInAdvance = AsTournamentStage(&update);
  _betContainer->SetActive(update.Bet > 0 && !isPaidInAdvance);
  _bet->SetCurrency({data::Currency::Chips, update.Bet});
  _raiseBetContainer->SetActive(update.BetToRaise.has_value());
  _raisedBet->SetCurrency({data::Currency::Chips, update.BetToRaise.value_or(0)});
}

void CheckingStateScreen::ShowWaitingText(const data::RoomUpdateData& update, const data::RoomUpdatePlayerData& self) {
  auto isSelfOrReady = [&self](const data::RoomUpdatePlayerData* player) {
    return player == &self || player->IsReady();
  };
  // True only if the local player is the last one missing. If two of three players are ready, the
  // third is told to press the button; if just one is, both others see the text about waiting.
  bool isWaitingForSelf = !self.IsReady() && std::ranges::all_of(update.GetPlayers(), isSelfOrReady);
  _waitingForPlayers->SetText(isWaitingForSelf ? "ui.game_table.text.press_ready"
                                               : "ui.game_table.hint.waiting_for_ready");
  if (const TournamentStage* stage = AsTournamentStage(&update)) {
    _waitingForPlayers->SetColour(_presets->GamePresets.GetTablePreset(stage->CityId).WaitingEndColor);
  }
}

void CheckingStateScreen::Show(const PlayerStatus& status, bool canPay) {
  bool hasButtons = status.canAnswer || status.isAskedToRaise;  // if asked, they stay visible behind the RaiseBetDialog
  _readyButton->SetActive(hasButtons);
  _readyButton->SetInteractable(status.canAnswer);
  _readyButtonHint->SetActive(status.canAnswer && !_tutorial->ReadyButtonClickTutorialCompleted());
  _raiseBetButton->SetActive(hasButtons);
  _raiseBetButton->SetInteractable(status.canAnswer && canPay);
  _readyLabel->SetActive(status.isReady);
  _raiseBetLabel->SetActive(status.isRaising);
}

void CheckingStateScreen::UpdateRaiseBetDialog(bool shouldShow, bool canPay) {
  if (shouldShow) {
    _uiController->PushScreen<RaiseBetDialog>()->SetAcceptButtonInteractable(canPay);
  } else {
    _uiController->PopScreen<RaiseBetDialog>();
  }
}

Task<> CheckingStateScreen::ConfirmReady() {
  _tutorial->CompleteReadyButtonClickTutorial();
  _readyButtonHint->SetActive(false);
  _readyButton->SetInteractable(false);
  // After a success the button stays locked until an update decides its state, which prevents a
  // second request. A failure may bring no update, so the button is unlocked here.
  if (!co_await _gameActions->Ready()) {
    _readyButton->SetInteractable(true);
  }
}

Task<> CheckingStateScreen::RaiseBet() {
  _raiseBetButton->SetInteractable(false);
  // The button could be pressed only because Show had found the balance sufficient, so a failure
  // restores that state without checking again.
  if (!co_await _gameActions->RaiseBetInitiate()) {
    _raiseBetButton->SetInteractable(true);
  }
}

}  // namespace client
