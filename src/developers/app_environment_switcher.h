#pragma once

#include "client.h"
#include "engine/core/scope.h"
#include "runtime/app_runtime_config.h"

namespace client {

class IApplicationServices;

/// Restarts the client with the other game or with other servers.
class AppEnvironmentSwitcher : public Service {
 public:
  void SwitchGame(Game game) { Switch(game, _config->Environment().ServerEnvironment); }
  void SwitchEnvironment(AppServerEnvironment environment) { Switch(_config->Environment().Game, environment); }

  /// Does nothing if the configuration has no such environment.
  void Switch(Game game, AppServerEnvironment environment);

 private:
  Inject<AppRuntimeConfig> _config;
  Inject<IApplicationServices> _applicationServices;
};

}  // namespace client
