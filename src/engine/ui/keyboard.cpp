/*
 * Keeps track of the focused control and passes input to it. Every change of focus goes through
 * Focus, whether it comes from a tap, cancelled input, the Tab key or Hide. A key is offered to
 * the focused control first, then Tab moves the focus, and what remains is raised as UnhandledKey.
 * Text is dropped if no visible control has the focus.
 */
#include "keyboard.h"

namespace ui {

Keyboard::Keyboard() {
  _stage->GetPointerInput().Tapped.Add(this, [this](bool hasPressedNode) {
    Control* focused = FocusedControl();
    bool isTyping = focused && focused->AcceptsText();
    // A tap ends the focus unless the player is typing. While typing, only a tap that hits no node
    // does so, and only with the on-screen keyboard open.
    bool endsKeyNavigation = !isTyping;
    bool closesKeyboard = !hasPressedNode && IsOnScreenKeyboardOpen();
    if (endsKeyNavigation || closesKeyboard) {
      Focus(nullptr);
    }
  });
  _stage->GetPointerInput().InputCancelled.Add(this, [this](const Node& node) {
    if (_focusedControl && _focusedControl->GetNode().IsPartOf(node)) {
      Focus(nullptr);
    }
  });
}

Control* Keyboard::FocusedControl() const {
  // A hidden control is not forgotten: it counts as focused again once it is shown.
  bool isVisible = _focusedControl && _focusedControl->GetNode().IsShown();
  return isVisible ? _focusedControl.Get() : nullptr;
}

void Keyboard::Focus(Control* control) {
  core::WeakRef<Control> previousControl = _focusedControl;
  if (previousControl.Get() == control) {
    return;
  }
  // Set before the hooks run, so that a nested call of Focus from one of them sees the new state
  // and has the last word.
  _focusedControl = control;
  if (previousControl) {
    previousControl->OnFocus(false);
  }
  // Without this check, a control that has already lost the focus again, or is gone, would be told
  // that it has it.
  bool hasFocusMovedOn = _focusedControl.Get() != control;  // because of an event that OnFocus has raised
  if (control && !hasFocusMovedOn) {
    control->OnFocus(true);
  }
}

void Keyboard::FocusNext(bool (*isCandidate)(Control&), bool isBackward) {
  std::vector<Control*> controls = _stage->FindAll<Control>();
  std::erase_if(controls, [&](Control* control) {
    bool canFocus = control->IsInteractable() && isCandidate(*control) && _stage->GetPointerInput().CanPress(*control);
    bool isFocused = control == FocusedControl();  // always stays in the list, because the search starts from it
    return !canFocus && !isFocused;
  });
  if (isBackward) {
    std::ranges::reverse(controls);
  }
  auto focused = std::ranges::find(controls, FocusedControl());
  // Without a focus, the search begins at the first control of the list, which is the last one
  // when going backward. Behind the end the focus is removed, so with three controls the fourth
  // Tab leaves none focused and the fifth starts over.
  auto next = focused == controls.end() ? controls.begin() : focused + 1;
  Focus(next == controls.end() ? nullptr : *next);
}

bool Keyboard::OnKey(device::Key key, bool isShifted) {
  Control* focused = FocusedControl();
  if (key == device::Key::Back) {
    bool closesKeyboard = IsOnScreenKeyboardOpen() && focused && focused->AcceptsText();
    if (closesKeyboard) {
      Hide();
    }
    return closesKeyboard;  // otherwise, the key closes the open screen
  }
  if (focused && CanReceiveKeys(*focused) && focused->OnKey(key, isShifted)) {
    return true;
  }
  if (key == device::Key::Tab) {
    FocusNext<Control>(isShifted);
    return true;
  }
  UnhandledKey.Raise(key);
  return false;
}

/// A control behind a popup receives no keys, unless the player is typing into it.
bool Keyboard::CanReceiveKeys(const Control& control) const {
  return control.IsInteractable() && (control.AcceptsText() || _stage->GetPointerInput().CanPress(control.GetNode()));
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
    // Stored first, so handlers that read Height() get the new value.
    _height = height;
    HeightChanged.Raise(height);
  }
}

}  // namespace ui
