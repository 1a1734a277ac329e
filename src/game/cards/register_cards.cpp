/*
 * Fills the dependency scopes of the card game in two steps. One function adds singletons that
 * work on the card assets, and the other adds the table's components and views to the scope of a
 * room. The room step builds on the registration of the general table.
 */
#include "register_cards.h"

#include "card_faces_loader.h"
#include "game/table/register_table.h"
#include "game_table_quarn.h"
#include "quarn_action_buttons_controller.h"
#include "quarn_game_cards_input_controller.h"
#include "quarn_player_bubbles.h"
#include "quarn_player_role_container.h"
#include "quarn_presets_service.h"
#include "quarn_table_player_seat.h"
#include "release_card_preview.h"
#include "release_cards_popup.h"
#include "release_cards_row.h"
#include "release_visibility_controller.h"

namespace client {

void RegisterCardsServices(Scope& scope, const std::filesystem::path& assets,
                           const std::filesystem::path& generatedAssets) {
  scope.Singleton<CardFacesLoader>(assets / "cards", generatedAssets / "cards/faces.png");
  // Reads from the same folder as CardFacesLoader, which QuarnPresetsService injects.
  scope.Singleton<QuarnPresetsService>(assets / "cards");
}

void RegisterCardsInRoom(Scope& scope) {
  RegisterTableInRoom(scope);
  scope.Get<Templates>()
      .RegisterComponents<CardsCounter, DeckCardsZone, GameCardsController, MeshCardDrawer, PlayerCardsZone,
                          QuarnActionButtonsController, QuarnGameCardsInputController, QuarnPlayerBubbles,
                          QuarnPlayerRoleContainer, QuarnTablePlayerSeat, ReleaseCardsRow, ReleaseCardsZone,
                          ReleaseVisibilityController, SelfPlayerCardsZone, TableCardsZone>();
  RegisterViews<GameCard, ReleaseCardPreview, ReleaseCardsPopup, TableCardsZoneSlot>(scope);
  // Registered as GameTable, so that code asking the scope for that type gets this table.
  RegisterView<GameTable_Quarn>(scope).As<GameTable>();
}

}  // namespace client
