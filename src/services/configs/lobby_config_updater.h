#pragma once

#include "client.h"
#include "net/hubs/lobby_socket_actions.h"

namespace client {

class ConfigsKeeper;
class GameplayEvents;
class SocialSocketActions;

/// Takes the lobby's configuration at the start, whenever the player comes there, and when the server says so or may
/// have said so: then not all clients at once.
class LobbyConfigUpdater : public Service, public ILobbyActionsHandler {
 public:
  void OnStart() override;
  void OnLobbyConfigUpdated() override { Start(UpdateLobbyConfigAfterDelay()); }

 private:
  Task<> UpdateUntilLoaded();
  Task<> UpdateLobbyConfigAfterDelay();

  Inject<GameplayEvents> _events;
  Inject<LobbySocketActions> _lobbySocketActions;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<SocialSocketActions> _social;
};

}  // namespace client
