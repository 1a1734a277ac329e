#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

class DeviceStorageService;
class GameplayEvents;
class PlayerProfileService;
class TutorialServerMethods;

/// Enables the tutorial hints for new players. Also marks all tutorial steps on the server as completed, because this
/// client doesn't use them.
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
