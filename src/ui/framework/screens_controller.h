#pragma once

#include "engine/ui/keyboard.h"
#include "safe_area.h"
#include "screen_base.h"

namespace client {

/// Manages the stack of open screens, and the layers that contain the screens and popups.
class ScreensController : public Service {
 public:
  Event<ScreenBase*> ScreenOpened;

  // Called by IUIController. A new screen uses the services in `scope`.
  void* PushScreen(Scope& scope, const ViewClass& view, const ScreenOptions& options);
  void* ShowExclusive(Scope& scope, const ViewClass& view);
  bool PopScreen(Scope& scope, const ViewClass& view);
  void* GetScreen(Scope& scope, const ViewClass& view);
  void RemoveFromStack(ScreenBase& screen);

  /// Closes all dialogs in front of the lobby or a table, except those that the player cannot close. Set
  /// `shouldBlockTaps` if the player has not requested this. Taps are then blocked briefly, so that one meant for a
  /// dialog does not hit the view behind it.
  void CloseDialogs(bool shouldBlockTaps = false);

  /// The safe area that contains all layers.
  SafeArea& SharedSafeArea();

  Node& GetScreenLayer(ScreenLayer layer);

  /// Passes the back button to the visible views, from front to back, until one handles it or closes an open menu.
  void HandleBackButton();

 private:
  std::vector<ScreenBase*> Screens();
  static void* Find(const std::vector<ScreenBase*>& screens, const ViewTemplate& view);

  Scope& _scope = Scope::Current();
  Inject<Keyboard> _keyboard;
  std::vector<WeakRef<ScreenBase>> _screens;
  SafeArea* _safeArea = nullptr;
  std::map<ScreenLayer, Node*> _layers;
};

/// Creates a view. If that fails, logs the reason and returns null.
template <class Base>
Base* MakeView(Scope& scope, const ViewClass& view, Node& parent);

}  // namespace client
