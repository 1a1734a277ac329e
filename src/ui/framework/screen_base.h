#pragma once

#include "view_base.h"

namespace client {

class AnalService;

/// A full-screen view or a dialog. It stays open until it is closed, even while other views cover it. To open one:
///
///   _uiController->PushScreen<SettingsDialog>();
class ScreenBase : public ViewBase {
 public:
  /// Raised after the screen has been removed from the stack of open screens.
  Event<> Closed;

  void Close() override;

  // Called by ScreensController, in this order. Overrides must also call the base class method.
  virtual void OnPush() {}
  virtual void OnActivate();
  virtual void OnDeactivate() {}
  virtual void OnRemove();

 protected:
  ScreenBase() : ViewBase(ScreenLayer::Popup, 0) {}

  Inject<IUIController> _uiController;

 private:
  Inject<AnalService> _analytics;
  bool _isRemoved = false;
};

}  // namespace client
