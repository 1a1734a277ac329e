#pragma once

#include "client.h"
#include "net/hubs/lobby_socket_actions.h"

namespace client {

class ConfigsKeeper;
class GameplayEvents;
class SocialSocketActions;

/// Updates the lobby configuration after sign-in, when the lobby opens, when the server reports a change, and when
/// server messages may have been missed.
class LobbyConfigUpdater : public Service, public ILobbyActionsHandler {
 public:
  void OnStart() override;
  void OnLobbyConfigUpdated() override { Start(UpdateLobbyConfigAfterDelay()); }

 private:
  Task<> UpdateLobbyConfig();
  Task<> UpdateLobbyConfigAfterDelay();

  Inject<GameplayEvents> _events;
  Inject<LobbySocketActions> _lobbySocketActions;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<SocialSocketActions> _social;
};

}  // namespace client
