#include "surrender_dialog.h"

#include "room/base_game_actions.h"
#include "tournament_stage.h"

namespace client {

/// The stake of a series is paid already, and may still be won back.
SurrenderDialog::SurrenderDialog() {
  if (StageOf(_room->RoomUpdateData())) {
    _text->SetText("ui.game_table.text.surrender_stage");
  }
}

Task<bool> SurrenderDialog::DoAction() { return _game->Surrender(); }

}  // namespace client
