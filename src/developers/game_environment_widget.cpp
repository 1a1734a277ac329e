/*
 * Writes the names of the configured game and server environment into two texts, reading the
 * configuration again at each refresh.
 */
#include "game_environment_widget.h"

#include "engine/json/enumerator.h"
#include "runtime/app_runtime_config.h"

namespace client {

void GameEnvironmentWidget::UpdateStates() {
  _gameName->SetText(json::NameOf(_config->Environment().Game));
  _gameEnvironment->SetText(json::NameOf(_config->Environment().ServerEnvironment));
}

}  // namespace client
