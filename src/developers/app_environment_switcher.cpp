/*
 * Resets the application services only if the configuration accepts the new environment, so a
 * rejected switch changes nothing here.
 */
#include "app_environment_switcher.h"

#include "runtime/iapplication_services.h"

namespace client {

void AppEnvironmentSwitcher::Switch(Game game, AppServerEnvironment environment) {
  if (_config->OverrideEnvironmentOptions(game, environment)) {
    _applicationServices->Reset();
  }
}

}  // namespace client
