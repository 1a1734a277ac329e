#include "connection_popups.h"

#include "engine/ui/controls.h"
#include "runtime/iapplication_services.h"

namespace client {

void ConnectionLostPopup::OnActivate() {
  PopupBase::OnActivate();
  _keyboard->Hide();
}

AnotherClientConnectedPopup::AnotherClientConnectedPopup() : PopupBase(ScreenLayer::Overlay) {
  Child<Button>("reset")->Clicked.Add(this, [this] { _applicationServices->Reset(); });
}

}  // namespace client
