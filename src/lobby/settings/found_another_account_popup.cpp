#include "found_another_account_popup.h"

#include "profile/dialogs/profile_dialog_base.h"
#include "services/sign_in/auth_service.h"
#include "ui/widgets/busy.h"
#include "ui/widgets/dialog_frame.h"

namespace client {

FoundAnotherAccountPopup::FoundAnotherAccountPopup() {
  Child<Node>("guestHint")->SetActive(_authService->CheckIsGuest());
  _cancel->Clicked.Add(this, [this] { Close(); });
  _accept->Clicked.Add(this, &FoundAnotherAccountPopup::Accept);
  _player->ProfileOpened.Add(this, [this](ProfileDialogBase* profile) {
    profile->GetNode().SetParent(*GetNode().Parent());  // else it would lie behind this popup
  });
}

void FoundAnotherAccountPopup::Close() {
  if (!_isChanging) {
    PopupBase::Close();
  }
}

Task<> FoundAnotherAccountPopup::Accept() {
  Busy busy({&*_accept});
  SetChanging(true);
  OperationResult result = co_await _change();
  if (!result.Success) {
    SetChanging(false);
    _uiController->EnqueueResultPopup(result);
    Close();
  }
}

void FoundAnotherAccountPopup::SetChanging(bool isChanging) {
  _isChanging = isChanging;
  _cancel->SetInteractable(!isChanging);
  _player->SetProfileInteraction(!isChanging);
  _frame->ShowCloseButton(!isChanging);
}

}  // namespace client
