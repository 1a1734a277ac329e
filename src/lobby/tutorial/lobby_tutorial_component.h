#pragma once

#include "client.h"
#include "engine/scene/template.h"

namespace client {

class DeviceStorageService;

/// Points to the play button when a new player sees the lobby for the first time.
class LobbyTutorialComponent : public Attachment {
 public:
  void OnStart() override;

 private:
  Task<> ShowPlayAdvice();

  Inject<DeviceStorageService> _deviceStorage;
  Setting<float> _showPlayAdviceDelay{"showPlayAdviceDelay", 2};
};

}  // namespace client
