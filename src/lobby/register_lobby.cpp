#include "register_lobby.h"

#include "lobby_header.h"
#include "lobby_screen.h"

namespace client {

void RegisterLobby(Scope& scope) {
  scope.Get<Templates>().Add<LobbyHeader>();
  RegisterView<LobbyScreen>(scope, "Screens/LobbyScreen");
}

}  // namespace client
