#pragma once

#include "table_invitation_dialog.h"

namespace client {

/// Opens the dialog that invites friends to the table. The dialog goes with the button.
class InviteFriendsButton : public Component {
 public:
  InviteFriendsButton();

  void OnDestroy() override;

 private:
  Inject<IUIController> _uiController;
  Child<Button> _button{"button"};
  Ref<TableInvitationDialog> _dialog;
};

}  // namespace client
