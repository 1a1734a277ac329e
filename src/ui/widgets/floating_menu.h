#pragma once

#include "click_detector.h"
#include "client.h"
#include "engine/ui/controls.h"

namespace client {

/// A small menu over everything else, which closes at a touch beside it. Its template has the ClickDetector
/// "background", as large as the screen, and an animator with the flag "IsShow".
class FloatingMenuBase : public Component {
 public:
  Event<> Closed;  // once it has gone

  void ShowFloatingMenu();
  void HideFloatingMenu();
  void ToggleFloatingMenu() { IsOpen() ? HideFloatingMenu() : ShowFloatingMenu(); }
  bool IsOpen() const { return _animator->IsOn("IsShow"); }

  bool OnDragBegin(const Pointer&) override { return IsOpen(); }
  void OnDrag(const Pointer&) override {}  // and so nothing below an open one scrolls

 protected:
  FloatingMenuBase();

 private:
  Task<> Leave(int run);

  Child<Animator> _animator{"animator"};
  Child<ClickDetector> _background{"background"};
  int _run = 0;  // one for each time it opens or closes
};

/// Closes the menus and lists that a view has open in front of everything. Tells whether there was one to be seen.
bool CloseMenus(const Node& view);

}  // namespace client
