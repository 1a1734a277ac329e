#include "register_screens.h"

#include "game_over_screen.h"
#include "game_screen.h"
#include "plain_table.h"

namespace client {

void RegisterGameScreens(Scope& scope, Game game) {
  RegisterView<GameOverScreen_LobbyRoom>(scope, "Screens/GameOverScreen").As<BaseGameOverScreen>();
  RegisterView<PlainMoveButton>(scope, "Game/PlainMoveButton");
  RegisterView<PlainTable>(scope, "Game/PlainTable").As<GameTable>();
  if (game == Game::Domino) {
    scope.Singleton<PlainDominoGame>().As<PlainGame>();
    RegisterView<GameScreen_Domino_LobbyRoom>(scope, "Screens/GameScreen_Domino_LobbyRoom").As<BaseGameScreen>();
  } else {
    scope.Singleton<PlainQuarnGame>().As<PlainGame>();
    RegisterView<GameScreen_Quarn_LobbyRoom>(scope, "Screens/GameScreen_Quarn_LobbyRoom").As<BaseGameScreen>();
  }
}

}  // namespace client
