#include "floating_menu.h"

#include "dropdown_picker.h"
#include "engine/core/loop.h"

namespace client {

FloatingMenuBase::FloatingMenuBase() {
  _background->PointerDown.Add(this, &FloatingMenuBase::HideFloatingMenu);
  _background->SetActive(false);
}

void FloatingMenuBase::ShowFloatingMenu() {
  ++_generation;
  _background->SetActive(true);
  GetNode().SetInFront(true);
  _animator->Set("IsShow", true);
}

void FloatingMenuBase::HideFloatingMenu() {
  if (IsOpen()) {
    _background->SetActive(false);
    Start(HideAndNotify(++_generation));
  }
}

Task<> FloatingMenuBase::HideAndNotify(int generation) {
  co_await _animator->Set("IsShow", false);
  if (generation == _generation) {
    Closed.Raise();
    GetNode().SetInFront(false);
  }
}

bool CloseMenus(const Node& view) {
  bool wasOpen = false;
  view.ForEachDescendant<FloatingMenuBase>([&wasOpen](FloatingMenuBase& menu) {
    wasOpen |= menu.IsOpen() && menu.GetNode().IsShown();
    menu.HideFloatingMenu();
  });
  view.ForEachDescendant<DropdownPicker>([&wasOpen](DropdownPicker& picker) {
    wasOpen |= picker.IsOpen() && picker.GetNode().IsShown();
    picker.SetOpen(false);
  });
  return wasOpen;
}

}  // namespace client
