#include "surrender_dialog.h"

#include "room/base_game_actions.h"

namespace client {

Task<bool> SurrenderDialog::DoAction() { return _game->Surrender(); }

}  // namespace client
