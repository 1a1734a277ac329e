#pragma once

#include "view_base.h"

namespace client {

class AnalService;

/// A full screen or a dialog. It stays until it is closed, whatever is opened over it. To open one:
///
///   _uiController->PushScreen<SettingsDialog>();
class ScreenBase : public ViewBase {
 public:
  /// Raised when the screen has left the stack.
  Event<> Closed;

  void Close() override;

  // Called by the stack, in this order. Overrides must also call the base class.
  virtual void OnPush() {}
  virtual void OnActivate();
  virtual void OnDeactivate() {}
  virtual void OnRemove();

 protected:
  ScreenBase() : ViewBase(ScreenLayer::Popup, 0) {}

  Inject<IUIController> _uiController;

 private:
  Inject<AnalService> _analService;
  bool _isRemoved = false;
};

}  // namespace client
