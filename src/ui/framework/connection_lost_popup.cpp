#include "connection_lost_popup.h"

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

}  // namespace client
