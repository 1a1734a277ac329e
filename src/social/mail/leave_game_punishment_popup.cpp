#include "leave_game_punishment_popup.h"

#include "util/text_helper.h"

namespace client {

void LeaveGamePunishmentPopup::Show(const data::GameLeavePunishmentMailPayload& loss, data::MailType) {
  constexpr int ShowCloseButtonSecondsDelay = 5;
  _rewardLost->SetActive(!loss.LostResources.empty());
  if (!loss.LostResources.empty()) {
    const data::ResourceData& lost = loss.LostResources.front();
    _rewardLost->SetText("- " + ToCurrencyString(lost.Amount, lost.Currency, " "));
  }
  _accept->SetActive(false);
  _closeButtonTimer->RunForSeconds(ShowCloseButtonSecondsDelay, [this] {
    _closeButtonTimer->SetActive(false);
    _accept->SetActive(true);
  });
}

}  // namespace client
