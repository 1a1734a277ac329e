#include "register_cards.h"

#include "game_table_quarn.h"
#include "quarn_action_buttons_controller.h"
#include "quarn_game_cards_input_controller.h"

namespace client {

void RegisterCards(Scope& scope) {
  scope.Get<Templates>()
      .Add<CardsCounter, DeckCardsZone, GameCardsController, MeshCardDrawer, PlayerCardsZone,
           QuarnActionButtonsController, QuarnGameCardsInputController, QuarnTablePlayerSeat, ReleaseCardsZone,
           SelfPlayerCardsZone, TableCardsZone, TablePlayerSeatsController>();
  RegisterView<GameCard>(scope, "GameCard");
  RegisterView<GameTable_Quarn>(scope, "GameTable_Quarn").As<GameTable>();
  RegisterView<TableCardsZoneSlot>(scope, "TableCardsZoneSlot");
}

}  // namespace client
