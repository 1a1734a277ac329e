#pragma once

#include "ui/framework/popup_base.h"

namespace client {

class DeviceStorageService;
class IApplicationServices;

/// Leads the player from the introduction to the tables: the client begins anew, and no introduction follows.
class TutorialEnterPopup : public PopupBase {
 public:
  TutorialEnterPopup();

  void DisableClosingOnBackgroundClick() { _closesByBackground = false; }

 private:
  void CompleteTutorial();

  Inject<DeviceStorageService> _deviceStorage;
  Inject<IApplicationServices> _applicationServices;
};

}  // namespace client
