#include "tutorial_progress_manager.h"

#include <algorithm>

#include "net/rest/methods/tutorial_server_methods.h"
#include "player_profile_service.h"
#include "runtime/gameplay_events.h"
#include "services/saves/device_storage_service.h"

namespace client {

void TutorialProgressManager::OnStart() {
  _events->SignedIn.Add(this, &TutorialProgressManager::EnableHintsForNewPlayers);
}

/// Also sets TutorialCompleted, so that the hints are enabled only once.
void TutorialProgressManager::EnableHintsForNewPlayers() {
  if (!_deviceStorage->Value().TutorialCompleted) {
    _deviceStorage->Set(&data::DeviceSave::TutorialCompleted, true);
    _deviceStorage->Set(&data::DeviceSave::LobbyTutorialCompleted, false);
    _deviceStorage->Set(&data::DeviceSave::GameTableExitTutorialCompleted, false);
  }
}

/// Completes steps that this client does not have, because new players get a reward after the last one.
Task<> TutorialProgressManager::MarkAllStepsAsCompleted() {
  std::vector<std::string> completedSteps = _playerProfileService->PlayerProfile().CompletedTutorialSteps;
  for (const char* step : {"intro.lobby.play", "intro.game.ready", "intro.game.move", "intro.game.reward",
                           "intro.lobby.leagues", "intro.lobby.complete"}) {
    if (std::ranges::find(completedSteps, step) == completedSteps.end()) {
      co_await _server->CompleteStep(step);
    }
  }
}

}  // namespace client
