/*
 * Fills two dependency scopes for Domino: the presets become one shared object, while templates,
 * tile views and the table view go into the scope of a room.
 */
#include "register_domino.h"

#include "boneyard_picker.h"
#include "domino_game_tiles_input_controller.h"
#include "domino_player_bubbles.h"
#include "domino_presets_service.h"
#include "domino_table_player_seat.h"
#include "game/table/register_table.h"
#include "game_table_domino.h"
#include "tile_move_hints.h"

namespace client {

void RegisterDominoServices(Scope& scope, const std::filesystem::path& assets) {
  // The service gets the Domino subfolder of the assets, not their root.
  scope.Singleton<DominoPresetsService>(assets / "presets/domino");
}

void RegisterDominoInRoom(Scope& scope) {
  RegisterTableInRoom(scope);
  scope.Get<Templates>()
      .RegisterComponents<BoneyardPicker, BoneyardTilesZone, DominoGameTilesInputController, DominoPlayerBubbles,
                          DominoTablePlayerSeat, DominoTextEventAnnouncer, DominoUserActionPrompt, Pips,
                          PlayerTilesZone, SelfPlayerTilesZone, TableTilesZone, TileController, TileMoveHints,
                          RoundResultsTable, ScoreAnimation, ScoreTable, ScoreTablePlayer, ScoreTableTeamLine,
                          ScoreTableTeamRow>();
  RegisterViews<Tile, TileEffect, TileMoveHint, TileSum>(scope);
  // Binding the view to GameTable lets code that knows only the general type receive the Domino
  // table.
  RegisterView<GameTable_Domino>(scope).As<GameTable>();
}

}  // namespace client
