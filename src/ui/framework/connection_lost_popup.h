#pragma once

#include "engine/ui/keyboard.h"
#include "popup_base.h"

namespace client {

/// The popup that covers the whole screen until the connection is restored. SocketsWatcher opens it after a few seconds
/// without a connection.
class ConnectionLostPopup : public PopupBase {
 public:
  ConnectionLostPopup() : PopupBase(ScreenLayer::ConnectionLost) {}

  // Show returns false if the popup is already open, and Complete returns false if there is none to close.
  static bool Show(IUIController& uiController);
  static bool Complete(IUIController& uiController);

  void OnActivate() override;

 private:
  Inject<Keyboard> _keyboard;
};

}  // namespace client
