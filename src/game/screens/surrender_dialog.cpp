#include "surrender_dialog.h"

#include "room/base_game_actions.h"
#include "tournament_stage.h"

namespace client {

/// In a tournament series, the bet is only lost if the player can't try again. Only the server knows that, so the text
/// covers both.
SurrenderDialog::SurrenderDialog() {
  if (AsTournamentStage(_room->RoomUpdateData())) {
    _text->SetText("ui.game_table.text.surrender_stage");
  }
}

Task<bool> SurrenderDialog::DoAction() { return _game->Surrender(); }

}  // namespace client
