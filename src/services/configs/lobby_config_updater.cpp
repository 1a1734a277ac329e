#include "lobby_config_updater.h"

#include "configs_keeper.h"
#include "net/hubs/social_socket_actions.h"
#include "runtime/gameplay_events.h"
#include "util/task_helper.h"

namespace client {

void LobbyConfigUpdater::OnStart() {
  _events->SignedIn.Add(this, [this] { return _configsKeeper->LoadLobbyConfig(); });
  _events->LobbyOpened.Add(this, &LobbyConfigUpdater::UpdateUntilLoaded);
  _lobbySocketActions->LobbyActionsHandlers.Add(this);
  _social->ResyncNeeded.Add(this, [this] { return _configsKeeper->UpdateLobbyConfig(); });
}

/// Updates the lobby configuration. Retries while there is none, because players can't start a game without one.
Task<> LobbyConfigUpdater::UpdateUntilLoaded() {
  co_await _configsKeeper->UpdateLobbyConfig();
  while (!_configsKeeper->LobbyConfig()) {
    co_await Delay(RetrySeconds);
    co_await _configsKeeper->UpdateLobbyConfig();
  }
}

/// Waits for a random time, so that clients do not all send their requests at the same time. Retries until it succeeds,
/// because players can't start a game with bets that are no longer available.
Task<> LobbyConfigUpdater::UpdateLobbyConfigAfterDelay() {
  co_await RandomSafeDelay(1, 4);
  while (!co_await _configsKeeper->UpdateLobbyConfig()) {
    co_await Delay(RetrySeconds);
  }
}

}  // namespace client
