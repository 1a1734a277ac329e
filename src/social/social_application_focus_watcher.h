#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

class ComponentLifecycleService;
class SocialSocketService;

/// Tells the server whether the player is looking at the application, as often as that changes.
class SocialApplicationFocusWatcher : public Service {
 public:
  void OnStart() override;

 private:
  void OnConnected();
  void OnClosed();
  Task<> Report();

  Inject<SocialSocketService> _socket;
  Inject<ComponentLifecycleService> _lifecycle;
};

}  // namespace client
