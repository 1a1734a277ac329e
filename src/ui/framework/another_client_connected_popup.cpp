#include "another_client_connected_popup.h"

#include "engine/ui/controls.h"
#include "runtime/iapplication_services.h"

namespace client {

AnotherClientConnectedPopup::AnotherClientConnectedPopup() : PopupBase(ScreenLayer::Overlay) {
  Child<Button>("reset")->Clicked.Add(this, [this] { _applicationServices->Reset(); });
}

}  // namespace client
