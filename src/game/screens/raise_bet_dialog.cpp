/*
 * Presents a proposed bet and sends the player's answer to the server. Each room update looks for
 * the proposer again, and their absence is what closes the dialog, not the answer itself. Whether
 * an answer is pending or accepted, and whether the player can afford the bet, together decide
 * which buttons work.
 */
#include "raise_bet_dialog.h"

#include "room/base_game_actions.h"
#include "room/room_data_model.h"

namespace client {

namespace {

/// Returns the player who has proposed a higher bet, or null.
const data::RoomUpdatePlayerData* FindProposer(const data::RoomUpdateData& update) {
  for (const data::RoomUpdatePlayerData* player : update.GetPlayers()) {
    if (player->Status().State == data::LobbyRoomPlayerState::RaiseBetInitiate) {
      return player;
    }
  }
  return nullptr;
}

}  // namespace

void RaiseBetDialog::OnCreate() {
  _acceptButton->Clicked.Add(this, [this] { Start(Answer(&BaseGameActions::RaiseBetAccept)); });
  _declineButton->Clicked.Add(this, &RaiseBetDialog::Close);
  _room->Updated.Add(this, &RaiseBetDialog::Refresh);
  Refresh();
}

void RaiseBetDialog::SetAcceptButtonInteractable(bool isInteractable) {
  _canAccept = isInteractable;
  UpdateButtons();
}

void RaiseBetDialog::Close() {
  // Closing again while an answer is pending or accepted must not send a decline after it.
  if (!_hasAnswered) {
    Start(Answer(&BaseGameActions::RaiseBetDecline));
  }
}

void RaiseBetDialog::Refresh() {
  const data::RoomUpdateData* update = _room->RoomUpdateData();
  const data::RoomUpdatePlayerData* proposer = update ? FindProposer(*update) : nullptr;
  if (!proposer) {
    DialogBase::Close();  // without declining
    return;
  }
  _playerInfo->TryUpdatePlayer(*proposer);
  _currentBet->SetCurrency({data::Currency::Chips, update->Bet});
  _raisedBet->SetCurrency({data::Currency::Chips, update->BetToRaise.value_or(0)});
}

/// If the server accepts the answer, the next room update closes the dialog. Otherwise, the player can answer again.
Task<> RaiseBetDialog::Answer(Task<bool> (BaseGameActions::*answer)()) {
  // Set before the request is awaited, so that a second click or Close can't send another answer
  // meanwhile.
  _hasAnswered = true;
  UpdateButtons();
  bool isAcceptedByServer = false;
  try {
    isAcceptedByServer = co_await ((*_gameActions).*answer)();
  } catch (const std::exception&) {
    // A failed request counts as a refusal: the flag is cleared below and the buttons work again.
    LogException(std::current_exception());
  }
  _hasAnswered = isAcceptedByServer;
  UpdateButtons();
}

void RaiseBetDialog::UpdateButtons() {
  _declineButton->SetInteractable(!_hasAnswered);
  _acceptButton->SetInteractable(!_hasAnswered && _canAccept);
}

}  // namespace client
