#pragma once

#include "client.h"
#include "net/hubs/lobby_socket_actions.h"

namespace client {

class ConfigsKeeper;

/// Takes the lobby's configuration anew when the server says so: not all clients at once.
class LobbyConfigUpdater : public Service, public ILobbyActionsHandler {
 public:
  void OnStart() override { _lobbySocketActions->LobbyActionsHandlers.Add(this); }
  void OnLobbyConfigUpdated() override { core::Start(UpdateLobbyConfigAfterDelay()); }

 private:
  Task<> UpdateLobbyConfigAfterDelay();

  Inject<LobbySocketActions> _lobbySocketActions;
  Inject<ConfigsKeeper> _configsKeeper;
};

}  // namespace client
