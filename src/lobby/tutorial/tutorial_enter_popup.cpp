/*
 * Handles the button that ends the tutorial. The completion flag is set before the reset, so the
 * restarted client can find it.
 */
#include "tutorial_enter_popup.h"

#include "engine/ui/controls.h"
#include "runtime/iapplication_services.h"
#include "services/saves/device_storage_service.h"

namespace client {

TutorialEnterPopup::TutorialEnterPopup() {
  Child<Button>("enter")->Clicked.Add(this, &TutorialEnterPopup::CompleteTutorial);
}

void TutorialEnterPopup::CompleteTutorial() {
  _deviceStorage->Set(&data::DeviceSave::TutorialCompleted, true);
  _applicationServices->Reset();
}

}  // namespace client
