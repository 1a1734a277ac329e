#include "register_screens.h"

#include "game/cards/register_cards.h"
#include "game/domino/register_domino.h"
#include "game_over_screen.h"
#include "game_readiness_kick_popup.h"
#include "game_screen.h"

namespace client {

void RegisterGamePopups(Scope& scope) { RegisterViews<GameReadinessKickPopup>(scope); }

void RegisterGameScreens(Scope& scope, Game game) {
  RegisterView<GameOverScreen_LobbyRoom>(scope).As<BaseGameOverScreen>();
  if (game == Game::Domino) {
    RegisterDomino(scope);
    RegisterView<GameScreen_Domino_LobbyRoom>(scope).As<BaseGameScreen>();
  } else {
    RegisterCards(scope);
    RegisterView<GameScreen_Quarn_LobbyRoom>(scope).As<BaseGameScreen>();
  }
}

}  // namespace client
