/*
 * Fills a scope with the views and services needed outside a room, in a room or in a replay. For a
 * room, the views common to all games come first; then VisitGame supplies a game type that selects
 * the matching RegisterGame overload. That overload adds the table and the header, and binds one
 * concrete screen to BaseGameScreen, so that other code can ask for the game screen without
 * knowing the game.
 */
#include "register_screens.h"

#include "bank_screen.h"
#include "checking_state_screen.h"
#include "domino_lobby_game_screen_header.h"
#include "exit_series_dialog.h"
#include "game/cards/register_cards.h"
#include "game/domino/register_domino.h"
#include "game/table/in_game_notifications_scheduler.h"
#include "game_gift_popup.h"
#include "game_over_player_tile.h"
#include "game_over_players_table.h"
#include "game_over_screen.h"
#include "game_readiness_kick_popup.h"
#include "game_screen.h"
#include "game_screen_footer.h"
#include "game_screen_header.h"
#include "game_screen_quarn_spectator_room.h"
#include "phrase_reaction_preview.h"
#include "quarn_hints.h"
#include "quarn_lobby_game_screen_header.h"
#include "quarn_tournament_game_screen_header.h"
#include "raise_bet_dialog.h"
#include "room_private_widget.h"
#include "runtime/visit_game.h"
#include "smile_reaction_preview.h"
#include "surrender_dialog.h"
#include "tournament_game_over_screen.h"
#include "tournament_game_screen.h"
#include "tournament_waiting_players_screen.h"
#include "turn_reminder.h"
#include "waiting_players_screen.h"

namespace client {

namespace {

void RegisterTournament(Scope& scope) {
  scope.Singleton<TournamentSeriesResults>();
  RegisterViews<ExitSeriesDialog, QuarnTournamentGameScreenHeader, TournamentWaitingPlayersScreen>(scope);
  RegisterView<GameOverScreen_Quarn_TournamentRoom>(scope).As<BaseGameOverScreen>();
}

// The unnamed game parameter carries no data; its type just selects the overload.
void RegisterGame(Scope& scope, data::QuarnGame, data::RoomType type) {
  RegisterCardsInRoom(scope);
  scope.Singleton<QuarnHints>();
  RegisterView<QuarnLobbyGameScreenHeader>(scope).As<LobbyGameScreenHeader<data::QuarnGame>>();
  RegisterTournament(scope);  // also for lobby rooms, so that tests can draw all views in one room
  auto lobby = RegisterView<GameScreen_Quarn_LobbyRoom>(scope);
  auto tournament = RegisterView<GameScreen_Quarn_TournamentRoom>(scope);
  // Both screens are registered under their own types, but one alone may stand for BaseGameScreen.
  // A tournament room gets the tournament screen, and a room of any other type gets the lobby
  // screen.
  if (type == data::RoomType::Tournament) {
    tournament.As<BaseGameScreen>();
  } else {
    lobby.As<BaseGameScreen>();
  }
}

// Ignores the room type, so Domino gets its lobby screen and header in every room.
void RegisterGame(Scope& scope, data::DominoGame, data::RoomType) {
  RegisterDominoInRoom(scope);
  RegisterView<DominoLobbyGameScreenHeader>(scope).As<LobbyGameScreenHeader<data::DominoGame>>();
  RegisterView<GameScreen_Domino_LobbyRoom>(scope).As<BaseGameScreen>();
}

}  // namespace

void RegisterScreensViews(Scope& scope) {
  RegisterViews<GameReadinessKickPopup, GameScreen_Quarn_SpectatorRoom>(scope);
}

void RegisterScreensInRoom(Scope& scope, data::RoomType type) {
  scope.Get<Templates>()
      .RegisterComponents<GameOverPlayersTable, GameOverScreenComponents, GameOverTitle, GameScreenFooter,
                          GameScreenHeaderButtons, ReactionsList, RoomPrivateWidget>();
  RegisterViews<BankScreen, CheckingStateScreen, GameGiftPopup, GameOverPlayerTile, PhraseReactionPreview,
                RaiseBetDialog, SmileReactionPreview, SurrenderDialog, WaitingPlayersScreen>(scope);
  // QuarnHints, which RegisterGame adds for Quarn, injects this scheduler.
  scope.Singleton<InGameNotificationsScheduler>();
  scope.Singleton<TurnReminder>();
  RegisterView<GameOverScreen_LobbyRoom>(scope).As<BaseGameOverScreen>();
  // The generic lambda is compiled for each game type that VisitGame passes, so a new game needs
  // its own RegisterGame overload.
  VisitGame(scope, [&](auto game) { RegisterGame(scope, game, type); });
}

void RegisterScreensInReplay(Scope& scope) {
  // A replay needs far fewer components than a room: of those registered there, just the header's
  // buttons.
  scope.Get<Templates>().RegisterComponents<GameScreenHeaderButtons>();
  RegisterCardsInRoom(scope);
  scope.Singleton<InGameNotificationsScheduler>();
  // Uses the same header class and base type as a Quarn lobby room, but registers it under an
  // explicit name.
  RegisterView<QuarnLobbyGameScreenHeader>(scope, "SpectatorQuarnLobbyGameScreenHeader")
      .As<LobbyGameScreenHeader<data::QuarnGame>>();
  // RegisterScreensViews registers this screen under its own type; here it also becomes the
  // BaseGameScreen of the replay's scope.
  RegisterView<GameScreen_Quarn_SpectatorRoom>(scope).As<BaseGameScreen>();
}

}  // namespace client
