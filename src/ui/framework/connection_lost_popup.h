#pragma once

#include "engine/ui/keyboard.h"
#include "popup_base.h"

namespace client {

/// Covers everything until the connection is restored, and hides the keyboard. SocketsWatcher opens it after a few
/// seconds without a connection.
class ConnectionLostPopup : public PopupBase {
 public:
  ConnectionLostPopup() : PopupBase(ScreenLayer::ConnectionLost) {}

  // Both return true if they changed anything.
  static bool Show(IUIController& uiController);
  static bool Complete(IUIController& uiController);

  void OnActivate() override;

 private:
  Inject<Keyboard> _keyboard;
};

}  // namespace client
