#include "controls.h"

namespace ui {

Control::Control() : _animator(GetNode().Find<Animator>()) { ShowState("Disabled", !_isInteractable); }

void Control::SetInteractable(bool isInteractable) {
  _isInteractable = isInteractable;
  ShowState("Disabled", !isInteractable);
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

void Toggle::OnClick(const Pointer&) {
  if (IsInteractable()) {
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
  float share = (_value - _from) / (_to - _from);
  if (_knob) {
    _knob->Set(Property::X, share * GetNode().Size(Width));
  }
  if (_bar) {
    _bar->SetAmount(share);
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

void Slider::Follow(const Pointer& pointer) {
  float share = GetNode().ToStage().Inverse()(pointer.position).x / GetNode().Size(Width);
  Set(std::lerp(*_from, *_to, std::clamp(share, 0.0f, 1.0f)));
}

}  // namespace ui
