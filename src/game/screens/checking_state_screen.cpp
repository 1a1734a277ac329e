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
  _ready->Clicked.Add(this, &CheckingStateScreen::Ready);
  _raiseBetButton->Clicked.Add(this, &CheckingStateScreen::RaiseBet);
  _room->Updated.Add(this, &CheckingStateScreen::Refresh);
  _playerProfileService->ProfileUpdated.Add(this, &CheckingStateScreen::Refresh);  // for the balance
  Refresh();
}

void CheckingStateScreen::OnRemove() {
  _uiController->PopScreen<RaiseBetDialog>();
  StateScreen::OnRemove();
}

/// None for a state that has no look of its own.
std::optional<CheckingStateScreen::Look> CheckingStateScreen::LookOf(data::LobbyRoomPlayerState state) {
  using enum data::LobbyRoomPlayerState;
  switch (state) {
    case Confirmation:
      return Look{.canAnswer = true};
    case Ready:
    case RaiseBetDecline:
      return Look{.isReady = true};
    case RaiseBetInitiate:
    case RaiseBetAccept:
      return Look{.isRaising = true};
    case RaiseBetConfirmation:
    case RaiseBetConfirmationButReady:
      return Look{.isAsked = true};
    default:
      return {};
  }
}

/// Once the game begins this goes as it stands.
void CheckingStateScreen::Refresh() {
  const data::RoomUpdateData* update = _room->RoomUpdateData();
  bool isChecking = update && update->IsCheckingPlayers();
  const data::RoomUpdatePlayerData* self = isChecking ? update->GetPlayerRoomDataById(_room->SelfPlayerId()) : nullptr;
  if (!self) {
    return;
  }
  const TournamentStage* stage = StageOf(update);
  _betAmount->SetActive(update->Bet > 0 && !stage);  // a series is paid for before
  _bet->SetCurrency({data::Currency::Chips, update->Bet}, true);
  _raiseBetContainer->SetActive(update->BetToRaise.has_value());
  _raiseBet->SetCurrency({data::Currency::Chips, update->BetToRaise.value_or(0)}, true);
  bool areOthersReady = std::ranges::all_of(update->GetPlayers(),
                                            [self](const auto* player) { return player == self || player->IsReady(); });
  _waitingForPlayers->SetText(areOthersReady && !self->IsReady() ? "ui.game_table.text.press_ready"
                                                                 : "ui.game_table.hint.waiting_for_ready");
  if (stage) {
    _waitingForPlayers->SetColour(_presets->GamePresets.GetTablePreset(stage->CityId).WaitingEndColor);
  }
  bool canPay = update->BetToRaise && _playerProfileService->PlayerProfile().Wallet.Chips >= *update->BetToRaise;
  std::optional<Look> look = LookOf(self->Status().State);
  if (look) {
    Show(*look, canPay);
  }
  ShowRaiseBetDialog(look && look->isAsked, canPay);
}

void CheckingStateScreen::Show(const Look& look, bool canPay) {
  bool hasButtons = look.canAnswer || look.isAsked;
  _ready->SetActive(hasButtons);
  _ready->SetInteractable(look.canAnswer);
  _readyButtonHint->SetActive(look.canAnswer && !_tutorial->ReadyButtonClickTutorialCompleted());
  _raiseBetButton->SetActive(hasButtons);
  _raiseBetButton->SetInteractable(look.canAnswer && canPay);
  _readyLabel->SetActive(look.isReady);
  _raiseBetLabel->SetActive(look.isRaising);
}

void CheckingStateScreen::ShowRaiseBetDialog(bool isShown, bool canPay) {
  if (isShown) {
    _uiController->PushScreen<RaiseBetDialog>()->SetAcceptButtonInteractable(canPay);
  } else {
    _uiController->PopScreen<RaiseBetDialog>();
  }
}

Task<> CheckingStateScreen::Ready() {
  _tutorial->CompleteReadyButtonClickTutorial();
  _readyButtonHint->SetActive(false);
  _ready->SetInteractable(false);
  if (!co_await _gameActions->Ready()) {
    _ready->SetInteractable(true);
  }
}

Task<> CheckingStateScreen::RaiseBet() {
  _raiseBetButton->SetInteractable(false);
  if (!co_await _gameActions->RaiseBetInitiate()) {
    _raiseBetButton->SetInteractable(true);
  }
}

}  // namespace client
