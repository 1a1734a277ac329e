#include "surrender_dialog.h"

#include "room/base_game_actions.h"
#include "tournament_stage.h"

namespace client {

/// In a tournament series, the player can still win back their bet, so the text doesn't say that it is lost.
SurrenderDialog::SurrenderDialog() {
  if (AsTournamentStage(_room->RoomUpdateData())) {
    _text->SetText("ui.game_table.text.surrender_stage");
  }
}

Task<bool> SurrenderDialog::DoAction() { return _game->Surrender(); }

}  // namespace client
