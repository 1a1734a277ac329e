#include "register_screens.h"

#include "game/cards/register_cards.h"
#include "game/domino/register_domino.h"
#include "game/table/in_game_notifications_scheduler.h"
#include "game_dialogs.h"
#include "game_gift_popup.h"
#include "game_over_screen.h"
#include "game_readiness_kick_popup.h"
#include "game_screen.h"
#include "game_screen_footer.h"
#include "game_screen_header.h"
#include "game_screen_quarn_spectator_room.h"
#include "quarn_adviser.h"
#include "runtime/with_game.h"
#include "state_screens.h"
#include "tournament_game_over_screen.h"
#include "tournament_game_screen.h"
#include "turn_watcher.h"

namespace client {

namespace {

void RegisterTournament(Scope& scope) {
  scope.Singleton<TournamentSeriesResults>();
  RegisterViews<ExitSeriesDialog, QuarnTournamentGameScreenHeader, TournamentWaitingPlayersScreen>(scope);
  RegisterView<GameOverScreen_Quarn_TournamentRoom>(scope).As<BaseGameOverScreen>();
}

void RegisterGame(Scope& scope, data::QuarnGame, data::RoomType type) {
  RegisterCardsRoom(scope);
  scope.Singleton<QuarnAdviser>();
  RegisterView<QuarnLobbyGameScreenHeader>(scope).As<LobbyGameScreenHeader<data::QuarnGame>>();
  RegisterTournament(scope);
  auto lobby = RegisterView<GameScreen_Quarn_LobbyRoom>(scope);
  auto tournament = RegisterView<GameScreen_Quarn_TournamentRoom>(scope);
  if (type == data::RoomType::Tournament) {
    tournament.As<BaseGameScreen>();
  } else {
    lobby.As<BaseGameScreen>();
  }
}

void RegisterGame(Scope& scope, data::DominoGame, data::RoomType) {
  RegisterDominoRoom(scope);
  RegisterView<DominoLobbyGameScreenHeader>(scope).As<LobbyGameScreenHeader<data::DominoGame>>();
  RegisterView<GameScreen_Domino_LobbyRoom>(scope).As<BaseGameScreen>();
}

}  // namespace

void RegisterScreensViews(Scope& scope) {
  RegisterViews<GameReadinessKickPopup, GameScreen_Quarn_SpectatorRoom>(scope);
}

void RegisterScreensRoom(Scope& scope, data::RoomType type) {
  scope.Get<Templates>()
      .Add<GameOverPlayersTable, GameOverScreenComponents, GameScreenFooter, GameScreenHeaderButtons, ReactionsList,
           RoomPrivateWidget>();
  RegisterViews<BankScreen, CheckingStateScreen, GameGiftPopup, GameOverPlayerTile, PhraseReactionPreview,
                RaiseBetDialog, SmileReactionPreview, SurrenderDialog, WaitingPlayersScreen>(scope);
  scope.Singleton<InGameNotificationsScheduler>();
  scope.Singleton<TurnWatcher>();
  RegisterView<GameOverScreen_LobbyRoom>(scope).As<BaseGameOverScreen>();
  WithGame(scope, [&](auto game) { RegisterGame(scope, game, type); });
}

void RegisterScreensReplay(Scope& scope) {
  scope.Get<Templates>().Add<GameScreenHeaderButtons>();
  RegisterCardsRoom(scope);
  scope.Singleton<InGameNotificationsScheduler>();
  RegisterView<QuarnLobbyGameScreenHeader>(scope, "SpectatorQuarnLobbyGameScreenHeader")
      .As<LobbyGameScreenHeader<data::QuarnGame>>();
  RegisterView<GameScreen_Quarn_SpectatorRoom>(scope).As<BaseGameScreen>();
}

}  // namespace client
