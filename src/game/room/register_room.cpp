/*
 * Maps a game and a room type chosen at run time to classes chosen at compile time. The public
 * functions turn the enum value into a data type, and the templates and the overloads of
 * RegisterGame pick the matching services from it. Registrations with As tie a class for one game
 * to a base type, such as RoomDataModel, that doesn't depend on the game.
 */
#include "register_room.h"

#include "base_game_actions.h"
#include "delayable_action_queue.h"
#include "domino_game_actions.h"
#include "domino_game_room_update_processor.h"
#include "game_history_watcher.h"
#include "game_invites_actions.h"
#include "game_room_actions.h"
#include "last_game_data_keeper.h"
#include "quarn_game_actions.h"
#include "quarn_game_room_update_processor.h"
#include "room_state_service.h"
#include "room_update_watcher.h"
#include "tournament_series_actions.h"

namespace client {

namespace {

void RegisterGame(Scope& scope, data::QuarnGame) {
  scope.Singleton<QuarnServerGameActions>().As<QuarnBaseGameActions>();
  scope.Singleton<QuarnGameRoomUpdateProcessor>().As<GameRoomUpdateProcessor<data::QuarnGame>>();
}

void RegisterGame(Scope& scope, data::DominoGame) {
  scope.Singleton<DominoServerGameActions>().As<DominoBaseGameActions>();
  scope.Singleton<DominoGameRoomUpdateProcessor>().As<GameRoomUpdateProcessor<data::DominoGame>>();
}

template <class Game>
void RegisterRoomOf(Scope& scope, data::RoomType type) {
  scope.Singleton<RoomDataModelOf<Game>>().template As<RoomDataModel>();
  scope.Singleton<PresentedRoomDataModelOf<Game>>().template As<PresentedRoomDataModel>();
  scope.Singleton<ProcessingGameActionsQueue>();
  scope.Singleton<ServerGameActions>().As<BaseGameActions>();
  // Inside this template, Game is the data type and hides the enum of the same name. The empty
  // object only selects the overload, which never reads it.
  RegisterGame(scope, Game());
  scope.Singleton<GameHistoryWatcher<Game>>();
  scope.Singleton<GameInvitesActions>();
  if (type == data::RoomType::Lobby) {
    scope.Singleton<RoomUpdateWatcher<data::LobbyRoom<Game>>>();
  } else {
    // A type other than Lobby gets the tournament watcher. Nothing else in this function depends
    // on the type of room.
    scope.Singleton<RoomUpdateWatcher<data::TournamentRoom<Game>>>();
  }
}

}  // namespace

void RegisterRoomActions(Scope& scope, Game game) {
  scope.Singleton<RoomStateService>();
  scope.Singleton<LastGameDataKeeper>();
  if (game == Game::Domino) {
    scope.Singleton<GameRoomActionsOf<data::DominoGame>>().As<GameRoomActions>().As<IGameRoomActions>();
  } else {
    scope.Singleton<GameRoomActionsOf<data::QuarnGame>>().As<GameRoomActions>().As<IGameRoomActions>();
    // Added in this branch only, so this function gives Domino no TournamentSeriesActions, which
    // ExitSeriesDialog injects.
    scope.Singleton<TournamentSeriesActions>();
  }
}

void RegisterRoom(Scope& scope, Game game, data::RoomType type) {
  if (game == Game::Domino) {
    RegisterRoomOf<data::DominoGame>(scope, type);
  } else {
    RegisterRoomOf<data::QuarnGame>(scope, type);
  }
}

}  // namespace client
