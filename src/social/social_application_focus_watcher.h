#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

class ComponentLifecycleService;
class SocialSocketService;

/// Reports to the server whether the app has focus.
class SocialApplicationFocusWatcher : public Service {
 public:
  void OnStart() override;

 private:
  void OnConnected();
  void OnClosed();
  Task<> SendFocus();

  Inject<SocialSocketService> _socket;
  Inject<ComponentLifecycleService> _lifecycle;
};

}  // namespace client
