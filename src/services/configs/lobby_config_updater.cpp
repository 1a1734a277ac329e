#include "lobby_config_updater.h"

#include "configs_keeper.h"
#include "net/hubs/social_socket_actions.h"
#include "runtime/gameplay_events.h"
#include "util/task_helper.h"

namespace client {

void LobbyConfigUpdater::OnStart() {
  _events->SignedIn.Add(this, [this] { return _configsKeeper->LoadLobbyConfig(); });
  _events->LobbyOpened.Add(this, &LobbyConfigUpdater::UpdateLobbyConfig);
  _lobbySocketActions->LobbyActionsHandlers.Add(this);
  _social->ResyncNeeded.Add(this, &LobbyConfigUpdater::UpdateLobbyConfig);
}

/// Retries until it succeeds, because players can't start a game without bets, or with outdated ones.
Task<> LobbyConfigUpdater::UpdateLobbyConfig() {
  constexpr double RetrySeconds = 1;
  while (!co_await _configsKeeper->UpdateLobbyConfig()) {
    co_await Delay(RetrySeconds);
  }
}

/// Waits for a random time, so that clients do not all send their requests at the same time.
Task<> LobbyConfigUpdater::UpdateLobbyConfigAfterDelay() {
  co_await RandomSafeDelay(1, 4);
  co_await UpdateLobbyConfig();
}

}  // namespace client
