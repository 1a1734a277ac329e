/*
 * Connects the events that call for a fresh lobby configuration to a refresher, which runs
 * ConfigsKeeper::UpdateLobbyConfig, and registers for the lobby's socket messages.
 */
#include "lobby_config_updater.h"

#include "configs_keeper.h"
#include "net/hubs/social_socket_actions.h"
#include "runtime/gameplay_events.h"

namespace client {

LobbyConfigUpdater::LobbyConfigUpdater() : _refresher([this] { return _configsKeeper->UpdateLobbyConfig(); }) {}

void LobbyConfigUpdater::OnStart() {
  _refresher.RefreshOn(_events->SignedIn, _events->LobbyOpened, _social->ResyncNeeded);
  _lobbySocketActions->LobbyActionsHandlers.Add(this);
}

}  // namespace client
