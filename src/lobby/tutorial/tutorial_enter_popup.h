#pragma once

#include "ui/framework/popup_base.h"

namespace client {

class DeviceStorageService;
class IApplicationServices;

/// A popup whose button marks the tutorial as completed and restarts the client.
class TutorialEnterPopup : public PopupBase {
 public:
  TutorialEnterPopup();

  void DisableClosingOnBackgroundClick() { _closesOnBackgroundClick = false; }

 private:
  void CompleteTutorial();

  Inject<DeviceStorageService> _deviceStorage;
  Inject<IApplicationServices> _applicationServices;
};

}  // namespace client
