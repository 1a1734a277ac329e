/*
 * Shows the new bet and the league score as shortened amounts, and claims the bet when the player
 * presses the button or goes back. Both ways lead to Claim, which starts the request and closes
 * the popup without waiting for the answer.
 */
#include "new_bet_available_popup.h"

#include "net/rest/methods/lobby_server_methods.h"
#include "util/text_helper.h"

namespace client {

NewBetAvailablePopup::NewBetAvailablePopup() { _claimButton->Clicked.Add(this, &NewBetAvailablePopup::Claim); }

void NewBetAvailablePopup::Initialize(const data::NewBetAvailableMessage& message) {
  constexpr std::size_t MaxLength = 9;
  _newBet->SetText(ToShortCurrencyString(message.AvailableBet, MaxLength, data::Currency::Chips));
  _leagueScore->SetText(ToShortCurrencyString(message.LeagueScore, MaxLength, data::Currency::LeaguePoints));
}

HandleBackButtonResult NewBetAvailablePopup::HandleBackButton() {
  Claim();
  return HandleBackButtonResult::Block;
}

void NewBetAvailablePopup::Claim() {
  // The button's state also records that the claim has been sent, so a second press or the back
  // button sends no other.
  if (_claimButton->IsInteractable()) {
    _claimButton->SetInteractable(false);
    Start(_server->ClaimNewBetAvailable());
    Close();
  }
}

}  // namespace client
