#pragma once

#include "client.h"
#include "net/hubs/lobby_socket_actions.h"
#include "util/refresher.h"

namespace client {

class ConfigsKeeper;
class GameplayEvents;
class SocialSocketActions;

/// Updates the lobby configuration after sign-in, when the lobby opens, when the server reports a change, and when
/// server messages may have been missed.
class LobbyConfigUpdater : public Service, public ILobbyActionsHandler {
 public:
  LobbyConfigUpdater();

  void OnStart() override;
  void OnLobbyConfigUpdated() override { Start(_refresher.RefreshAfterRandomDelay()); }

 private:
  Inject<GameplayEvents> _events;
  Inject<LobbySocketActions> _lobbySocketActions;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<SocialSocketActions> _social;
  Refresher _refresher;
};

}  // namespace client
