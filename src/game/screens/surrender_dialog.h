#pragma once

#include "ui/framework/confirm_action_dialog.h"

namespace client {

class BaseGameActions;
class RoomDataModel;

/// The dialog that asks for confirmation before the player gives up a game.
class SurrenderDialog : public ConfirmActionDialog {
 public:
  SurrenderDialog();

 private:
  Task<bool> DoAction() override;

  Inject<BaseGameActions> _game;
  Inject<RoomDataModel> _room;
  Child<LocalizedText> _text{"text"};
};

}  // namespace client
