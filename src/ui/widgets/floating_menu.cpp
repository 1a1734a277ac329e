/*
 * Opens and closes a menu through an animator flag, and raises Closed once the closing animation
 * has ended. Each opening or closing takes a new generation number, by which a pending
 * HideAndNotify notices that the menu has been opened again. OnUpdate also closes a menu that
 * another view covers.
 */
#include "floating_menu.h"

#include "click_detector.h"
#include "dropdown_picker.h"
#include "engine/core/loop.h"
#include "ui/framework/view_base.h"

namespace client {

FloatingMenuBase::FloatingMenuBase() {
  Child<ClickDetector>("background")->PointerDown.Add(this, &FloatingMenuBase::HideFloatingMenu);
  GetNode().SetTouchable(false);
}

void FloatingMenuBase::ShowFloatingMenu() {
  ++_generation;
  GetNode().SetTouchable(true);
  GetNode().SetInFront(true);
  _animator->Set("IsShow", true);
}

void FloatingMenuBase::OnUpdate() {
  if (IsOpen() && IsCovered(GetNode())) {
    HideFloatingMenu();
  }
}

void FloatingMenuBase::HideFloatingMenu() {
  if (IsOpen()) {
    GetNode().SetTouchable(false);  // a double click would choose twice
    ++_generation;
    Start(HideAndNotify(_generation));
  }
}

Task<> FloatingMenuBase::HideAndNotify(int generation) {
  co_await _animator->Set("IsShow", false);
  // If hiding took number 2 and reopening took 3, this task still holds 2 and leaves the menu in
  // front.
  bool hasReopened = generation != _generation;
  if (!hasReopened) {
    Closed.Raise();
    GetNode().SetInFront(false);
  }
}

bool CloseMenus(const Node& view) {
  bool wasAnyVisible = false;
  view.ForEachInTree<FloatingMenuBase>([&wasAnyVisible](FloatingMenuBase& menu) {
    // Read before hiding, which clears the flag behind IsOpen.
    wasAnyVisible |= menu.IsOpen() && menu.GetNode().IsShown();
    menu.HideFloatingMenu();
  });
  view.ForEachInTree<DropdownPicker>([&wasAnyVisible](DropdownPicker& picker) {
    wasAnyVisible |= picker.IsOpen() && picker.GetNode().IsShown();
    picker.SetOpen(false);
  });
  return wasAnyVisible;
}

}  // namespace client
