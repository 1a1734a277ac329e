#include "surrender_dialog.h"

#include "room/base_game_actions.h"
#include "tournament_stage.h"

namespace client {

/// In a tournament series, the bet has been paid in advance and can still be won back, so the text doesn't mention it.
SurrenderDialog::SurrenderDialog() {
  if (AsTournamentStage(_room->RoomUpdateData())) {
    _text->SetText("ui.game_table.text.surrender_stage");
  }
}

Task<bool> SurrenderDialog::DoAction() { return _game->Surrender(); }

}  // namespace client
