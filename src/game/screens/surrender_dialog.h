#pragma once

#include "ui/framework/confirm_action_dialog.h"

namespace client {

class BaseGameActions;

/// Asks before the player gives up a game.
class SurrenderDialog : public ConfirmActionDialog {
 private:
  Task<bool> DoAction() override;

  Inject<BaseGameActions> _game;
};

}  // namespace client
