#pragma once

#include "engine/ui/keyboard.h"
#include "popup_base.h"

namespace client {

/// Covers everything until the connection is back. Nobody writes meanwhile. SocketsWatcher opens it, after some
/// seconds.
class ConnectionLostPopup : public PopupBase {
 public:
  ConnectionLostPopup() : PopupBase(ScreenLayer::ConnectionLost) {}

  /// Both tell whether they have changed anything.
  static bool Show(IUIController& uiController);
  static bool Complete(IUIController& uiController);

  void OnActivate() override;

 private:
  Inject<Keyboard> _keyboard;
};

}  // namespace client
