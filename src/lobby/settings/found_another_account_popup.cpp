#include "found_another_account_popup.h"

#include "services/sign_in/auth_service.h"

namespace client {

FoundAnotherAccountPopup::FoundAnotherAccountPopup() {
  Child<Node>("guestHint")->SetActive(_authService->CheckIsGuest());
  Child<Button>("cancel")->Clicked.Add(this, [this] { Close(); });
  Child<Button>("accept")->Clicked.Add(this, [this] {
    _isAccepted = true;
    Close();
  });
}

}  // namespace client
