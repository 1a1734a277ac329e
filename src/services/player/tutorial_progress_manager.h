#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

class PlayerProfileService;
class TutorialServerMethods;

/// Tells the server that the player needs no introduction: this client has none of those steps.
class TutorialProgressManager : public Service {
 public:
  Task<> MarkAllStepsAsCompleted();

 private:
  Inject<PlayerProfileService> _playerProfileService;
  Inject<TutorialServerMethods> _server;
};

}  // namespace client
