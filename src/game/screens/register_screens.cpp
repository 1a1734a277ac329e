#include "register_screens.h"

#include "game_over_screen.h"
#include "game_screen.h"
#include "plain_table.h"

namespace client {

void RegisterGameScreens(Scope& scope, Game game) {
  RegisterView<GameOverScreen_LobbyRoom>(scope).As<BaseGameOverScreen>();
  RegisterViews<PlainMoveButton>(scope);
  RegisterView<PlainTable>(scope).As<GameTable>();
  if (game == Game::Domino) {
    scope.Singleton<PlainDominoGame>().As<PlainGame>();
    RegisterView<GameScreen_Domino_LobbyRoom>(scope).As<BaseGameScreen>();
  } else {
    scope.Singleton<PlainQuarnGame>().As<PlainGame>();
    RegisterView<GameScreen_Quarn_LobbyRoom>(scope).As<BaseGameScreen>();
  }
}

}  // namespace client
