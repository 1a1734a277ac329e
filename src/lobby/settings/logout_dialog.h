#pragma once

#include "ui/framework/confirm_action_dialog.h"

namespace client {

class IApplicationServices;

/// Asks before the player leaves the account on this device.
class LogoutDialog : public ConfirmActionDialog {
 private:
  Task<bool> DoAction() override;

  Inject<IApplicationServices> _applicationServices;
};

}  // namespace client
