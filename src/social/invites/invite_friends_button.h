#pragma once

#include "table_invitation_dialog.h"

namespace client {

/// A button that opens the dialog for inviting friends to the table. The dialog closes when the button is destroyed.
class InviteFriendsButton : public Component {
 public:
  InviteFriendsButton();

  void OnDestroy() override;

 private:
  Inject<IUIController> _uiController;
  Child<Button> _button{"button"};
  WeakRef<TableInvitationDialog> _dialog;
};

}  // namespace client
