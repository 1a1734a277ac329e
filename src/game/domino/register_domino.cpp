#include "register_domino.h"

#include "domino_game_tiles_input_controller.h"
#include "game_table_domino.h"

namespace client {

void RegisterDomino(Scope& scope) {
  scope.Get<Templates>()
      .Add<BoneyardTilesZone, DominoGameTilesInputController, DominoTablePlayerSeat, DominoTextEventAnnouncer,
           DominoUserActionPrompt, Pips, PlayerTilesZone, SelfPlayerTilesZone, TablePlayerSeatsController,
           TableTilesZone, TileController>();
  RegisterViews<Tile, TileEffect, TileMoveHint, TileSum>(scope);
  RegisterView<GameTable_Domino>(scope).As<GameTable>();
}

}  // namespace client
