#pragma once

#include "client.h"
#include "engine/ui/controls.h"
#include "engine/ui/scroll_view.h"

namespace client {

/// A small menu in front of everything else. It closes when the player touches anything outside it. Its template must
/// contain a full-screen ClickDetector "background" and an animator with the flag "IsShow".
class FloatingMenuBase : public Component, public WheelHandler {
 public:
  Event<> Closed;  // raised after the closing animation

  void ShowFloatingMenu();
  void HideFloatingMenu();
  void ToggleFloatingMenu() { IsOpen() ? HideFloatingMenu() : ShowFloatingMenu(); }
  bool IsOpen() const { return _animator->IsOn("IsShow"); }

  void OnUpdate() override;

  // These keep everything behind an open menu from scrolling.
  bool OnDragBegin(const Pointer&) override { return IsOpen(); }
  void OnDrag(const Pointer&) override {}
  bool OnWheel(float) override { return IsOpen(); }

 protected:
  FloatingMenuBase();

 private:
  Task<> HideAndNotify(int generation);

  Child<Animator> _animator{"animator"};
  int _generation = 0;  // incremented whenever the menu opens or closes
};

/// Closes all open menus and dropdown lists in a view. Returns true if any of them were visible.
bool CloseMenus(const Node& view);

}  // namespace client
