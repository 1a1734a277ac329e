/*
 * Shows the first lost resource, if there is one, and hides the accept button until a countdown of
 * five seconds ends.
 */
#include "leave_game_punishment_popup.h"

#include "util/text_helper.h"

namespace client {

void LeaveGamePunishmentPopup::Show(const data::GameLeavePunishmentMailPayload& punishment, data::MailType) {
  constexpr int CloseButtonDelaySeconds = 5;
  _lostAmount->SetActive(!punishment.LostResources.empty());
  // The list may be empty, and front() is only valid if it is not.
  if (!punishment.LostResources.empty()) {
    const data::ResourceData& lostResource = punishment.LostResources.front();
    _lostAmount->SetText("- " + ToCurrencyString(lostResource.Amount, lostResource.Currency, " "));
  }
  _accept->SetActive(false);
  _closeButtonTimer->RunForSeconds(CloseButtonDelaySeconds, [this] {
    _closeButtonTimer->SetActive(false);
    _accept->SetActive(true);
  });
}

}  // namespace client
