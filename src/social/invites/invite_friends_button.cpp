/*
 * A click opens the dialog, and a weak reference lets destruction close it if it still exists.
 */
#include "invite_friends_button.h"

namespace client {

InviteFriendsButton::InviteFriendsButton() {
  _button->Clicked.Add(this, [this] { _dialog = _uiController->PushScreen<TableInvitationDialog>(); });
}

void InviteFriendsButton::OnDestroy() {
  if (_dialog) {
    _dialog->CloseAndBlockTaps();
  }
}

}  // namespace client
