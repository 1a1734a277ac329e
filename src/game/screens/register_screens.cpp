#include "register_screens.h"

#include "game/cards/register_cards.h"
#include "game/domino/register_domino.h"
#include "game_dialogs.h"
#include "game_over_screen.h"
#include "game_readiness_kick_popup.h"
#include "game_screen.h"
#include "game_screen_header.h"
#include "game_screen_quarn_spectator_room.h"
#include "state_screens.h"

namespace client {

void RegisterGamePopups(Scope& scope) { RegisterViews<GameReadinessKickPopup>(scope); }

void RegisterGameScreens(Scope& scope, Game game) {
  scope.Get<Templates>()
      .Add<GameOverPlayersTable, GameOverScreenComponents, GameScreenHeaderButtons, RoomPrivateWidget>();
  RegisterViews<BankScreen, CheckingStateScreen, GameOverPlayerTile, RaiseBetDialog, SurrenderDialog,
                WaitingPlayersScreen>(scope);
  RegisterView<GameOverScreen_LobbyRoom>(scope).As<BaseGameOverScreen>();
  if (game == Game::Domino) {
    RegisterDomino(scope);
    RegisterView<DominoLobbyGameScreenHeader>(scope).As<LobbyGameScreenHeader<data::DominoGame>>();
    RegisterView<GameScreen_Domino_LobbyRoom>(scope).As<BaseGameScreen>();
  } else {
    RegisterCards(scope);
    RegisterView<QuarnLobbyGameScreenHeader>(scope).As<LobbyGameScreenHeader<data::QuarnGame>>();
    RegisterView<GameScreen_Quarn_LobbyRoom>(scope).As<BaseGameScreen>();
  }
}

void RegisterReplayScreens(Scope& scope) {
  scope.Get<Templates>().Add<GameScreenHeaderButtons>();
  RegisterCards(scope);
  RegisterView<QuarnLobbyGameScreenHeader>(scope, "SpectatorQuarnLobbyGameScreenHeader")
      .As<LobbyGameScreenHeader<data::QuarnGame>>();
  RegisterView<GameScreen_Quarn_SpectatorRoom>(scope).As<BaseGameScreen>();
}

}  // namespace client
