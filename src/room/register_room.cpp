/*
 * Registers the room services in a scope, binding concrete classes to the interfaces under which
 * they are requested. Long-lived services, a live room and a replay have separate entry points.
 * For the first two, VisitGame supplies the game type, which selects the matching models, actions
 * and update processor. A replay is fixed to QuarnGame.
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
#include "replay_actions.h"
#include "room_state_service.h"
#include "room_update_watcher.h"
#include "runtime/visit_game.h"
#include "tournament_series_actions.h"

namespace client {

namespace {

// The unnamed game parameter is only a tag: its type selects the overload and its value is not
// used.
void RegisterActionsAndUpdates(Scope& scope, data::QuarnGame) {
  scope.Singleton<QuarnServerGameActions>().As<QuarnBaseGameActions>();
  scope.Singleton<QuarnGameRoomUpdateProcessor>().As<GameRoomUpdateProcessor<data::QuarnGame>>();
}

void RegisterActionsAndUpdates(Scope& scope, data::DominoGame) {
  scope.Singleton<DominoServerGameActions>().As<DominoBaseGameActions>();
  scope.Singleton<DominoGameRoomUpdateProcessor>().As<GameRoomUpdateProcessor<data::DominoGame>>();
}

// Shared by live rooms and replays, which need the same models and queue but different actions.
template <class Game>
void RegisterState(Scope& scope) {
  scope.Singleton<RoomDataModelOf<Game>>().template As<RoomDataModel>();
  scope.Singleton<PresentedRoomDataModelOf<Game>>().template As<PresentedRoomDataModel>();
  scope.Singleton<ProcessingGameActionsQueue>();
}

template <class Game>
void RegisterRoomOf(Scope& scope, data::RoomType type) {
  RegisterState<Game>(scope);
  scope.Singleton<ServerGameActions>().As<BaseGameActions>();
  RegisterActionsAndUpdates(scope, Game());
  scope.Singleton<GameHistoryWatcher<Game>>();
  scope.Singleton<GameInvitesActions>();
  // Any type other than Lobby is treated as a tournament. Exactly one watcher is registered,
  // because the update type differs between the two.
  if (type == data::RoomType::Lobby) {
    scope.Singleton<RoomUpdateWatcher<data::LobbyRoom<Game>>>();
  } else {
    scope.Singleton<RoomUpdateWatcher<data::TournamentRoom<Game>>>();
  }
}

}  // namespace

void RegisterRoomServices(Scope& scope) {
  scope.Singleton<RoomStateService>();
  scope.Singleton<LastGameDataKeeper>();
  scope.Singleton<RoomTransitions>();
  VisitGame(scope, [&]<class Game>(Game) {
    scope.Singleton<GameRoomActionsOf<Game>>().template As<GameRoomActions>().template As<IGameRoomActions>();
    // The condition is evaluated at compile time, so other games get no tournament series service.
    if constexpr (std::is_same_v<Game, data::QuarnGame>) {
      scope.Singleton<TournamentSeriesActions>();
    }
  });
}

void RegisterRoom(Scope& scope, data::RoomType type) {
  VisitGame(scope, [&]<class Game>(Game) { RegisterRoomOf<Game>(scope, type); });
}

// Uses the same update processor as a live room, but binds both action interfaces to classes that
// reject everything. No RoomUpdateWatcher, GameHistoryWatcher or GameInvitesActions is registered
// here.
void RegisterRoomReplay(Scope& scope) {
  RegisterState<data::QuarnGame>(scope);
  scope.Singleton<ReplayActions>().As<BaseGameActions>();
  scope.Singleton<QuarnReplayActions>().As<QuarnBaseGameActions>();
  scope.Singleton<QuarnGameRoomUpdateProcessor>().As<GameRoomUpdateProcessor<data::QuarnGame>>();
}

}  // namespace client
