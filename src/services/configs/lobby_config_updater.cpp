#include "lobby_config_updater.h"

#include "configs_keeper.h"
#include "util/task_helper.h"

namespace client {

Task<> LobbyConfigUpdater::UpdateLobbyConfigAfterDelay() {
  co_await RandomSafeDelay(1, 4);
  co_await _configsKeeper->UpdateLobbyConfig();
}

}  // namespace client
