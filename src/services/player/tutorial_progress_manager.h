#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

class DeviceStorageService;
class GameplayEvents;
class PlayerProfileService;
class TutorialServerMethods;

/// Enables the client's own hints for new players, and marks the tutorial steps on the server as completed, because the
/// client does not use them.
class TutorialProgressManager : public Service {
 public:
  void OnStart() override;

  Task<> MarkAllStepsAsCompleted();

 private:
  void EnableHintsForNewPlayers();

  Inject<GameplayEvents> _events;
  Inject<DeviceStorageService> _deviceStorage;
  Inject<PlayerProfileService> _playerProfileService;
  Inject<TutorialServerMethods> _server;
};

}  // namespace client
