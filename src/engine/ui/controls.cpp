#include "controls.h"

#include "engine/scene/stage.h"

namespace ui {

Control::Control() : _animator(GetNode().Find<Animator>()) { ShowState("Disabled", !_isInteractable); }

void Control::SetInteractable(bool isInteractable) {
  _isInteractable = isInteractable;
  ShowState("Disabled", !isInteractable);
  if (!isInteractable) {
    ShowState("Pressed", false);
  }
}

void Control::OnFocus(bool isFocused) {
  _isFocused = isFocused;
  ShowState("Focused", isFocused);
  GetNode().MarkPicture();
}

bool Control::OnKey(device::Key key, bool) {
  if (key != device::Key::Enter) {
    return false;
  }
  Pointers::Click(GetNode());
  return true;
}

void Control::Draw(draw::Canvas& canvas) {
  if (_isFocused && !(_animator && _animator->Has("Focused"))) {
    canvas.DrawBox(GetNode().Area().Inset(-10), {.radius = 44, .border = {6, draw::Rgb(0xFFFFFF, 0.8f)}});
  }
}

void Control::ShowState(std::string_view name, bool isOn) {
  if (_animator && _animator->Has(name)) {
    _animator->Set(name, isOn);
  }
}

Button::Button() {
  if (Setting<std::string> text{"text"}; !text->empty()) {
    Child<Text>("label")->SetText(*text);
  }
}

void Button::OnClick(const Pointer&) {
  if (IsInteractable()) {
    Clicked.Raise();
  }
}

void Toggle::Set(bool isOn) {
  if (isOn != _isOn) {
    SetQuietly(isOn);
    Changed.Raise(isOn);
  }
}

void Toggle::SetQuietly(bool isOn) {
  _isOn = isOn;
  ShowState("On", isOn);
}

void Toggle::OnClick(const Pointer& pointer) {
  if (IsInteractable() && !pointer.isAgain) {
    Set(!_isOn);
  }
}

void Slider::SetRange(float from, float to) {
  _from = from;
  _to = to;
  SetQuietly(_value);
}

void Slider::Set(float value) {
  float before = _value;
  SetQuietly(value);
  if (_value != before) {
    Changed.Raise(_value);
  }
}

void Slider::SetQuietly(float value) {
  if (_step > 0) {
    value = _from + std::round((value - _from) / _step) * _step;
  }
  _value = std::clamp<float>(value, _from, _to);
  OnLayout();
}

void Slider::OnLayout() {
  float share = _to > _from ? (_value - _from) / (_to - _from) : 0;
  if (_knob) {
    _knob->Set(Property::X, share * GetNode().Size(Width));
  }
  if (_bar) {
    _bar->SetAmount(share);
    _bar->GetNode().SetScale(share > 0 ? 1 : 0);  // so that no round end is left of it at 0
  }
}

void Slider::OnClick(const Pointer& pointer) {
  if (IsInteractable()) {
    Follow(pointer);
    Released.Raise();
  }
}

/// Leaves other ways to a page that scrolls.
bool Slider::OnDragBegin(const Pointer& pointer) {
  Point way = pointer.position - pointer.pressedAt;
  return IsInteractable() && std::abs(way.x) > std::abs(way.y);
}

bool Slider::OnKey(device::Key key, bool) {
  constexpr float Steps = 10;  // if it has none of its own
  if (!IsInteractable() || (key != device::Key::Left && key != device::Key::Right)) {
    return false;
  }
  float step = _step > 0 ? *_step : (_to - _from) / Steps;
  Set(_value + (key == device::Key::Left ? -step : step));
  Released.Raise();
  return true;
}

void Slider::Follow(const Pointer& pointer) {
  float share = GetNode().ToStage().Inverse()(pointer.position).x / GetNode().Size(Width);
  Set(std::lerp(*_from, *_to, std::clamp(share, 0.0f, 1.0f)));
}

}  // namespace ui
