#include "connection_popups.h"

#include "engine/ui/controls.h"
#include "runtime/iapplication_services.h"

namespace client {

constexpr auto Queue = PopupsQueueType::ConnectionLost;

bool ConnectionLostPopup::Show(IUIController& uiController) {
  if (uiController.GetActiveOrEnqueuedPopup<ConnectionLostPopup>(Queue)) {
    return false;
  }
  uiController.EnqueuePopup<ConnectionLostPopup>({.queue = Queue});
  return true;
}

bool ConnectionLostPopup::Complete(IUIController& uiController) {
  auto* popup = uiController.GetActiveOrEnqueuedPopup<ConnectionLostPopup>(Queue);
  if (popup) {
    popup->Close();
  }
  return popup;
}

void ConnectionLostPopup::OnActivate() {
  PopupBase::OnActivate();
  _keyboard->Hide();
}

AnotherClientConnectedPopup::AnotherClientConnectedPopup() : PopupBase(ScreenLayer::Overlay) {
  Child<Button>("reset")->Clicked.Add(this, [this] { _applicationServices->Reset(); });
}

}  // namespace client
