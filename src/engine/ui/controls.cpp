/*
 * Turns pointer and key input into the states and events of buttons, toggles and sliders. Input
 * changes a value through Set, which raises Changed only if the stored value differs afterwards,
 * while SetWithoutNotifying stores and shows it silently. States are shown through animator flags
 * where the template has them. The handlers for clicks, the start of a drag and the slider's keys
 * check themselves whether the control is interactable.
 */
#include "controls.h"

#include "engine/scene/stage.h"

namespace ui {

Control::Control() : _animator(GetNode().Find<Animator>()) { ShowState("Disabled", !_isInteractable); }

void Control::SetInteractable(bool isInteractable) {
  _isInteractable = isInteractable;
  ShowState("Disabled", !isInteractable);
  if (!isInteractable) {
    // A control that is disabled while it is held would otherwise go on looking pressed.
    ShowState("Pressed", false);
  }
}

void Control::OnFocus(bool isFocused) {
  _isFocused = isFocused;
  ShowState("Focused", isFocused);
  // The fallback frame comes from Draw and not from the animator, so it needs a redraw to appear
  // or vanish.
  GetNode().RequestRedraw();
}

bool Control::OnKey(device::Key key, bool) {
  if (key != device::Key::Enter) {
    return false;
  }
  PointerInput::SimulateClick(GetNode());
  return true;
}

void Control::Draw(draw::Canvas& canvas) {
  constexpr float FrameDistance = 10;
  constexpr draw::Box Frame{.radius = 44, .border = {6, draw::Rgb(0xFFFFFF, 0.8f)}};
  if (!_isFocused) {
    return;
  }
  bool hasFocusAnimation = _animator && _animator->Has("Focused");
  if (!hasFocusAnimation) {
    canvas.DrawBox(GetNode().Area().Inset(-FrameDistance), Frame);
  }
}

void Control::ShowState(std::string_view name, bool isOn) {
  // Both the animator and each of its flags are optional, so callers need no checks.
  if (_animator && _animator->Has(name)) {
    _animator->Set(name, isOn);
  }
}

Button::Button() {
  if (Setting<std::string> text{"text"}; !text->empty()) {
    Child<Text>("label")->SetText(*text);  // not _label, because Child reports an error if there is no label
  }
}

void Button::OnClick(const Pointer&) {
  if (IsInteractable()) {
    Clicked.Raise();
  }
}

void Toggle::Set(bool isOn) {
  if (isOn != _isOn) {
    // Stored before the event is raised, so handlers that call IsOn get the new state.
    SetWithoutNotifying(isOn);
    Changed.Raise(isOn);
  }
}

void Toggle::SetWithoutNotifying(bool isOn) {
  _isOn = isOn;
  ShowState("On", isOn);
}

/// Ignores the second click of a double click, which would undo the first.
void Toggle::OnClick(const Pointer& pointer) {
  if (IsInteractable() && !pointer.isDoubleClick) {
    Set(!_isOn);
  }
}

void Slider::SetRange(float from, float to) {
  _from = from;
  _to = to;
  // Fits the old value into the new range without raising Changed: 8 becomes 5 when the range
  // shrinks to 0 to 5.
  SetWithoutNotifying(_value);
}

void Slider::Set(float value) {
  float previousValue = _value;
  SetWithoutNotifying(value);
  // Compares values after rounding. With a step of 0.25 from 0, dragging from 0.3 to 0.35 stays at
  // 0.25 and raises nothing.
  if (_value != previousValue) {
    Changed.Raise(_value);
  }
}

void Slider::SetWithoutNotifying(float value) {
  if (_step > 0) {
    // Steps count from _from, not from 0: with 1 and a step of 2, 3.8 becomes 3.
    value = _from + std::round((value - _from) / _step) * _step;
  }
  // Clamped after rounding, because rounding can overshoot: from 0 to 10 with a step of 4, 10
  // becomes 12 and then 10 again. _from must not be greater than _to.
  _value = std::clamp<float>(value, _from, _to);
  OnLayout();  // moves the knob and the bar
}

void Slider::OnLayout() {
  // An empty range counts as 0, which avoids a division by zero.
  float fraction = _to > _from ? (_value - _from) / (_to - _from) : 0;
  if (_knob) {
    _knob->Set(Property::X, fraction * GetNode().Size(Width));
  }
  if (_bar) {
    _bar->SetFillAmount(fraction);
    bool isBarVisible = fraction > 0;  // at 0, its rounded ends would still be drawn
    _bar->GetNode().SetScale(isBarVisible ? 1 : 0);
  }
}

void Slider::OnClick(const Pointer& pointer) {
  if (IsInteractable()) {
    SetFromPointer(pointer);
    ChangeFinished.Raise();
  }
}

/// Accepts only horizontal drags, so that vertical drags reach a surrounding scroll view.
bool Slider::OnDragBegin(const Pointer& pointer) {
  Point offset = pointer.position - pointer.pressPosition;
  return IsInteractable() && std::abs(offset.x) > std::abs(offset.y);
}

bool Slider::OnKey(device::Key key, bool) {
  constexpr float DefaultStepCount = 10;  // if it has no `step`
  if (!IsInteractable() || (key != device::Key::Left && key != device::Key::Right)) {
    return false;
  }
  // Without a step, a range from 0 to 1 moves by 0.1. At the end of the range Set changes nothing,
  // but the key still counts as handled.
  float step = *_step > 0 ? *_step : (_to - _from) / DefaultStepCount;
  Set(_value + (key == device::Key::Left ? -step : step));
  ChangeFinished.Raise();
  return true;
}

void Slider::SetFromPointer(const Pointer& pointer) {
  // The pointer is in stage coordinates. In the node's own, x = 50 of a width of 200 is 0.25,
  // which gives 2 in a range from 0 to 8.
  draw::Transform fromStage = GetNode().ToStage().Inverse();
  float fraction = fromStage(pointer.position).x / GetNode().Size(Width);
  Set(std::lerp(*_from, *_to, std::clamp(fraction, 0.0f, 1.0f)));
}

}  // namespace ui
