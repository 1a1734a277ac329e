#pragma once

#include "engine/ui/controls.h"
#include "ui/framework/popup_base.h"

namespace client {

class DeviceStorageService;
class IApplicationServices;

/// Offers a new player to be shown how the game is played.
class TutorialEnterSuggestPopup : public PopupBase {
 public:
  TutorialEnterSuggestPopup();
};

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
