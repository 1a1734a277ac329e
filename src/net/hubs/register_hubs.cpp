#include "register_hubs.h"

#include "lobby_socket_actions.h"
#include "net/rest/rest_http_client.h"
#include "room_server_methods.h"
#include "runtime/app_runtime_config.h"
#include "social_socket_actions.h"

namespace client {

namespace {

template <class Game, class Methods>
void RegisterGame(Scope& scope) {
  scope.Singleton<LobbySocketService>(std::string(Game::Route)).template As<SocketServiceBase>();
  scope.Singleton<SocialSocketActionsOf<Game>>().template As<SocialSocketActions>();
  scope.Singleton<LobbySocketActionsOf<Game>>().template As<LobbySocketActions>();
  scope.Singleton<Methods>().template As<RoomServerMethodsOf<Game>>().template As<RoomServerMethods>();
}

}  // namespace

void RegisterHubs(Scope& scope, const AppRuntimeConfig& config) {
  scope.Singleton<net::HubThread>(MakeHttpSettings(config, "").trusted);
  scope.Singleton<GameSocketService>().As<SocketServiceBase>();
  scope.Singleton<SocialSocketService>().As<SocketServiceBase>();
  if (config.Environment().Game == Game::Domino) {
    RegisterGame<data::DominoGame, DominoRoomServerMethods>(scope);
  } else {
    RegisterGame<data::QuarnGame, QuarnRoomServerMethods>(scope);
  }
}

}  // namespace client
