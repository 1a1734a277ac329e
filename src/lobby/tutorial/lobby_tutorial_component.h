#pragma once

#include "client.h"
#include "engine/scene/template.h"

namespace client {

class DeviceStorageService;

/// Shows new players a hint that points to the play button when they first see the lobby.
class LobbyTutorialComponent : public Attachment {
 public:
  void OnStart() override;

 private:
  Task<> ShowPlayAdvice();

  Inject<DeviceStorageService> _deviceStorage;
  Setting<float> _showPlayAdviceDelay{"showPlayAdviceDelay", 2};
};

}  // namespace client
