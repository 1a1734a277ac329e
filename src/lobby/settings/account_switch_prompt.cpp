#include "account_switch_prompt.h"

#include "found_another_account_popup.h"
#include "settings_dialog.h"

namespace client {

void AccountSwitchPrompt::Show(const data::PlayerPublic& anotherProfile,
                               std::function<Task<OperationResult>()> switchAccount) {
  if (!_uiController->IsScreenOpen<SettingsDialog>()) {
    return;  // the response took so long that the player has moved on, perhaps to a game
  }
  if (auto* popup = _uiController->EnqueuePopup<FoundAnotherAccountPopup>(anotherProfile)) {
    popup->SetSwitchCallback(std::move(switchAccount));
  }
}

}  // namespace client
