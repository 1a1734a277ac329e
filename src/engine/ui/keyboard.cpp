#include "keyboard.h"

namespace ui {

Keyboard::Keyboard() {
  _stage->GetPointerInput().Tapped.Add(this, [this](bool hasHit) {
    if ((!hasHit && _height > 0) || !FocusedControl() || !FocusedControl()->AcceptsText()) {
      Hide();
    }
  });
}

Control* Keyboard::FocusedControl() const {
  return _focusedControl && _focusedControl->GetNode().IsShown() ? _focusedControl.Get() : nullptr;
}

void Keyboard::Focus(Control* control) {
  core::WeakRef<Control> previousControl = _focusedControl;
  if (previousControl.Get() == control) {
    return;
  }
  _focusedControl = control;
  if (previousControl) {
    previousControl->OnFocus(false);
  }
  if (control && _focusedControl.Get() == control) {
    control->OnFocus(true);
  }
}

void Keyboard::FocusNext(bool (*isCandidate)(Control&), bool isBackward) {
  std::vector<Control*> controls = _stage->FindAll<Control>();
  std::erase_if(controls, [&](Control* control) {
    bool canFocus = control->IsInteractable() && isCandidate(*control) && _stage->GetPointerInput().CanPress(*control);
    return control != FocusedControl() && !canFocus;
  });
  if (isBackward) {
    std::ranges::reverse(controls);
  }
  auto next = std::ranges::find(controls, FocusedControl());
  next = next == controls.end() ? controls.begin() : next + 1;
  Focus(next == controls.end() ? nullptr : *next);
}

bool Keyboard::OnKey(device::Key key, bool isShifted) {
  if (key == device::Key::Tab) {
    FocusNext<Control>(isShifted);
    return true;
  }
  if (key == device::Key::Back && _height == 0) {
    return false;  // so that it closes the open screen instead
  }
  Control* focused = FocusedControl();
  if (focused && focused->AcceptsText() && key == device::Key::Back) {
    Hide();
    return true;
  }
  bool canHandleKey =
      focused && focused->IsInteractable() &&
      (focused->AcceptsText() || _stage->GetPointerInput().CanPress(focused->GetNode()));  // unless a popup covers it
  bool isHandled = canHandleKey && focused->OnKey(key, isShifted);
  if (!isHandled) {
    UnhandledKey.Raise(key);
  }
  return isHandled;
}

void Keyboard::OnText(std::string_view text) {
  if (Control* focused = FocusedControl()) {
    focused->OnText(text);
  }
}

void Keyboard::OnComposition(std::string_view text) {
  if (Control* focused = FocusedControl()) {
    focused->OnComposition(text);
  }
}

void Keyboard::SetHeight(float height) {
  if (_height != height) {
    _height = height;
    HeightChanged.Raise(height);
  }
}

}  // namespace ui
