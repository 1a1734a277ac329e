#include "keyboard.h"

namespace ui {

Keyboard::Keyboard() {
  _stage->GetPointers().Tapped.Add(this, [this](bool hasHit) {
    if ((!hasHit && _height > 0) || !Focused() || !Focused()->TakesText()) {
      Hide();
    }
  });
}

Control* Keyboard::Focused() const { return _focused && _focused->GetNode().IsShown() ? _focused.Get() : nullptr; }

void Keyboard::Focus(Control* control) {
  core::Ref<Control> before = _focused;
  if (before.Get() == control) {
    return;
  }
  _focused = control;
  if (before) {
    before->OnFocus(false);
  }
  if (control && _focused.Get() == control) {
    control->OnFocus(true);
  }
}

void Keyboard::FocusNext(bool (*isRight)(Control&), bool isBack) {
  std::vector<Control*> controls = _stage->FindAll<Control>();
  std::erase_if(controls, [&](Control* control) {
    bool isPossible = control->IsInteractable() && isRight(*control) && _stage->GetPointers().Reaches(*control);
    return control != Focused() && !isPossible;
  });
  if (isBack) {
    std::ranges::reverse(controls);
  }
  auto next = std::ranges::find(controls, Focused());
  next = next == controls.end() ? controls.begin() : next + 1;
  Focus(next == controls.end() ? nullptr : *next);
}

bool Keyboard::OnKey(device::Key key, bool isShifted) {
  if (key == device::Key::Tab) {
    FocusNext<Control>(isShifted);
    return true;
  }
  if (key == device::Key::Back && _height == 0) {
    return false;  // so that it closes what is open
  }
  Control* focused = Focused();
  if (focused && focused->TakesText() && key == device::Key::Back) {
    Hide();
    return true;
  }
  bool isMeant = focused && focused->IsInteractable() &&
                 (focused->TakesText() || _stage->GetPointers().Reaches(focused->GetNode()));  // else a popup covers it
  bool isTaken = isMeant && focused->OnKey(key, isShifted);
  if (!isTaken) {
    KeyLeft.Raise(key);
  }
  return isTaken;
}

void Keyboard::OnText(std::string_view text) {
  if (Control* focused = Focused()) {
    focused->OnText(text);
  }
}

void Keyboard::OnComposition(std::string_view text) {
  if (Control* focused = Focused()) {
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
