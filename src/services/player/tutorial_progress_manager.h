#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

class DeviceStorageService;
class GameplayEvents;
class PlayerProfileService;
class TutorialServerMethods;

/// Lets a new player find the hints of this client, and tells the server that no other introduction is needed.
class TutorialProgressManager : public Service {
 public:
  void OnStart() override;

  Task<> MarkAllStepsAsCompleted();

 private:
  void BeginTutorial();

  Inject<GameplayEvents> _events;
  Inject<DeviceStorageService> _deviceStorage;
  Inject<PlayerProfileService> _playerProfileService;
  Inject<TutorialServerMethods> _server;
};

}  // namespace client
