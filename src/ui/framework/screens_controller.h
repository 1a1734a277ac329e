#pragma once

#include "engine/ui/keyboard.h"
#include "safe_area.h"
#include "screen_base.h"

namespace client {

/// Holds the screens of all scopes, the oldest first, and the layers in which they and the popups lie.
class ScreensController : public Service {
 public:
  /// A screen has come over the others.
  Event<ScreenBase*> ScreenOpened;

  // See IUIController, which calls these. `scope` is the one whose services a new screen gets.
  void* PushScreen(Scope& scope, const ViewClass& view, const PushOptions& options);
  void* ShowExclusive(Scope& scope, const ViewClass& view);
  bool PopScreen(Scope& scope, const ViewClass& view);
  void* GetScreen(Scope& scope, const ViewClass& view);
  void RemoveFromStack(ScreenBase& screen);

  /// Closes what lies over the lobby or a table, if the player could close it, too, so that he sees what matters now.
  /// That is sudden where he has not asked for anything.
  void CloseDialogs(bool isSudden = false);

  /// The part of the screen in which all of them lie.
  SafeArea& SharedSafeArea();

  /// What lies in a higher layer is drawn over the lower ones.
  Node& GetScreenLayer(ScreenLayer layer);

  /// Offers the key to one view after the other, the uppermost first, until one takes it or had a menu open. Hidden
  /// ones are not asked.
  void HandleBackButton();

 private:
  std::vector<ScreenBase*> Screens();
  static void* Find(const std::vector<ScreenBase*>& screens, const ViewTemplate& view);

  Scope& _scope = Scope::Current();
  Inject<Keyboard> _keyboard;
  std::vector<Ref<ScreenBase>> _screens;
  SafeArea* _safeArea = nullptr;
  std::map<ScreenLayer, Node*> _layers;
};

/// Makes a view, or logs why that is impossible and returns null.
template <class Base>
Base* MakeView(Scope& scope, const ViewClass& view, Node& parent);

}  // namespace client
