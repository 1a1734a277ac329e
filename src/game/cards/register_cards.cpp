#include "register_cards.h"

#include "game_table_quarn.h"
#include "quarn_action_buttons_controller.h"
#include "quarn_game_cards_input_controller.h"
#include "quarn_presets_service.h"
#include "release_cards_popup.h"
#include "release_visibility_controller.h"

namespace client {

void RegisterCardsPresets(Scope& scope, const std::filesystem::path& assets, const std::filesystem::path& made) {
  scope.Singleton<QuarnPresetsService>(assets / "cards", made / "cards/faces.png");
}

void RegisterCards(Scope& scope) {
  scope.Get<Templates>()
      .Add<CardsCounter, DeckCardsZone, GameCardsController, MeshCardDrawer, PlayerCardsZone,
           QuarnActionButtonsController, QuarnGameCardsInputController, QuarnTablePlayerSeat, ReleaseCardsRow,
           ReleaseCardsZone, ReleaseVisibilityController, SelfPlayerCardsZone, TableCardsZone,
           TablePlayerSeatsController>();
  RegisterViews<GameCard, ReleaseCardPreview, ReleaseCardsPopup, TableCardsZoneSlot>(scope);
  RegisterView<GameTable_Quarn>(scope).As<GameTable>();
}

}  // namespace client
