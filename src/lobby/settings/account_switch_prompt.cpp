#include "account_switch_prompt.h"

#include "found_another_account_popup.h"

namespace client {

void AccountSwitchPrompt::Show(const data::PlayerPublic& anotherProfile,
                               std::function<Task<OperationResult>()> switchAccount) {
  if (auto* popup = _uiController->EnqueuePopup<FoundAnotherAccountPopup>(anotherProfile)) {
    popup->SetSwitchCallback(std::move(switchAccount));
  }
}

}  // namespace client
