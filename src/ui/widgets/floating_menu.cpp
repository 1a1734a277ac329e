#include "floating_menu.h"

#include "dropdown_picker.h"
#include "engine/core/loop.h"

namespace client {

FloatingMenuBase::FloatingMenuBase() {
  _background->PointerDown.Add(this, &FloatingMenuBase::HideFloatingMenu);
  _background->SetActive(false);
}

void FloatingMenuBase::ShowFloatingMenu() {
  ++_run;
  _background->SetActive(true);
  GetNode().SetInFront(true);
  _animator->Set("IsShow", true);
}

void FloatingMenuBase::HideFloatingMenu() {
  if (IsOpen()) {
    _background->SetActive(false);
    Start(Leave(++_run));
  }
}

Task<> FloatingMenuBase::Leave(int run) {
  co_await _animator->Set("IsShow", false);
  if (run == _run) {
    Closed.Raise();
    GetNode().SetInFront(false);
  }
}

bool CloseMenus(const Node& view) {
  bool wasOpen = false;
  view.ForEachBelow<FloatingMenuBase>([&wasOpen](FloatingMenuBase& menu) {
    wasOpen |= menu.IsOpen() && menu.GetNode().IsShown();
    menu.HideFloatingMenu();
  });
  view.ForEachBelow<DropdownPicker>([&wasOpen](DropdownPicker& picker) {
    wasOpen |= picker.IsOpen() && picker.GetNode().IsShown();
    picker.Open(false);
  });
  return wasOpen;
}

}  // namespace client
