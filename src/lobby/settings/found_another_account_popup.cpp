/*
 * Runs the callback for the switch when the player accepts, and closes the popup on cancel or
 * failure. Guests also see a hint.
 */
#include "found_another_account_popup.h"

#include "profile/dialogs/profile_dialog_base.h"
#include "services/sign_in/auth_service.h"

namespace client {

FoundAnotherAccountPopup::FoundAnotherAccountPopup() {
  Child<Node>("guestHint")->SetActive(_authService->CheckIsGuest());
  Child<Button>("cancel")->Clicked.Add(this, [this] { Close(); });
  Child<Button>("accept")->Clicked.Add(this, &FoundAnotherAccountPopup::Accept);
  _player->ProfileOpened.Add(this, [this](ProfileDialogBase* profile) {
    profile->GetNode().SetParent(*GetNode().Parent());  // otherwise the profile would be behind this popup
  });
}

Task<> FoundAnotherAccountPopup::Accept() {
  // SetSwitchCallback must have been called by now, because calling an empty std::function throws
  // std::bad_function_call.
  OperationResult result = co_await _switchAccount();
  // Success leaves the popup open here; only a failure shows its result and closes it.
  if (!result.Success) {
    _uiController->EnqueueResultPopup(result);
    Close();
  }
}

}  // namespace client
