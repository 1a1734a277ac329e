/*
 * Registers the hub connections and the services built on them. The room and social connections
 * are the same for both games, while the rest depends on the game value from VisitGame, whose type
 * selects the templates and the RegisterMethods overload.
 */
#include "register_hubs.h"

#include "lobby_socket_actions.h"
#include "room_server_methods.h"
#include "runtime/visit_game.h"
#include "social_socket_actions.h"

namespace client {

namespace {

void RegisterMethods(Scope& scope, data::QuarnGame) {
  // Makes one instance available both by its type for the game and by the base type that does not
  // depend on a game.
  scope.Singleton<QuarnRoomServerMethods>().As<RoomServerMethodsOf<data::QuarnGame>>().As<RoomServerMethods>();
}

void RegisterMethods(Scope& scope, data::DominoGame) {
  scope.Singleton<DominoRoomServerMethods>().As<RoomServerMethodsOf<data::DominoGame>>().As<RoomServerMethods>();
}

template <class Game>
void RegisterGame(Scope& scope, Game game) {
  scope.Singleton<LobbySocketService>(std::string(Game::Route)).template As<SocketServiceBase>();
  scope.Singleton<SocialSocketActionsOf<Game>>().template As<SocialSocketActions>();
  scope.Singleton<LobbySocketActionsOf<Game>>().template As<LobbySocketActions>();
  RegisterMethods(scope, game);
}

}  // namespace

void RegisterHubsServices(Scope& scope) {
  scope.Singleton<GameSocketService>().As<SocketServiceBase>();
  scope.Singleton<SocialSocketService>().As<SocketServiceBase>();
  VisitGame(scope, [&](auto game) { RegisterGame(scope, game); });
}

}  // namespace client
