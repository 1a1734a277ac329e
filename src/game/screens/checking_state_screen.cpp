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
    case RaiseBetDecline:
      return PlayerStatus{.isReady = true};
    case RaiseBetInitiate:
    case RaiseBetAccept:
      return PlayerStatus{.isRaising = true};
    case RaiseBetConfirmation:
    case RaiseBetConfirmationButReady:
      return PlayerStatus{.isAskedToRaise = true};
    default:
      return {};
  }
}

/// Does nothing once the game has started, so that the screen fades out unchanged.
void CheckingStateScreen::Refresh() {
  const data::RoomUpdateData* update = _room->RoomUpdateData();
  bool isChecking = update && update->IsCheckingPlayers();
  const data::RoomUpdatePlayerData* self = isChecking ? update->GetPlayerRoomDataById(_room->SelfPlayerId()) : nullptr;
  if (!self) {
    return;
  }
  const TournamentStage* stage = AsTournamentStage(update);
  _betContainer->SetActive(update->Bet > 0 && !stage);  // a series is paid for in advance
  _bet->SetCurrency({data::Currency::Chips, update->Bet}, true);
  _raiseBetContainer->SetActive(update->BetToRaise.has_value());
  _raisedBet->SetCurrency({data::Currency::Chips, update->BetToRaise.value_or(0)}, true);
  bool areOthersReady = std::ranges::all_of(update->GetPlayers(),
                                            [self](const auto* player) { return player == self || player->IsReady(); });
  _waitingForPlayers->SetText(areOthersReady && !self->IsReady() ? "ui.game_table.text.press_ready"
                                                                 : "ui.game_table.hint.waiting_for_ready");
  if (stage) {
    _waitingForPlayers->SetColour(_presets->GamePresets.GetTablePreset(stage->CityId).WaitingEndColor);
  }
  bool canPay = update->BetToRaise && _playerProfileService->PlayerProfile().Wallet.Chips >= *update->BetToRaise;
  std::optional<PlayerStatus> status = GetPlayerStatus(self->Status().State);
  if (status) {
    Show(*status, canPay);
  }
  UpdateRaiseBetDialog(status && status->isAskedToRaise, canPay);
}

void CheckingStateScreen::Show(const PlayerStatus& status, bool canPay) {
  bool hasButtons = status.canAnswer || status.isAskedToRaise;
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
  if (!co_await _gameActions->Ready()) {
    _readyButton->SetInteractable(true);
  }
}

Task<> CheckingStateScreen::RaiseBet() {
  _raiseBetButton->SetInteractable(false);
  if (!co_await _gameActions->RaiseBetInitiate()) {
    _raiseBetButton->SetInteractable(true);
  }
}

}  // namespace client
