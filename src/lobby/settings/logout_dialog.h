#pragma once

#include "ui/framework/confirm_action_dialog.h"

namespace client {

class IApplicationServices;

/// Asks for confirmation before the player logs out.
class LogoutDialog : public ConfirmActionDialog {
 private:
  Task<bool> DoAction() override;

  Inject<IApplicationServices> _applicationServices;
};

}  // namespace client
