#pragma once

#include "engine/device/input.h"
#include "engine/scene/animator.h"
#include "engine/scene/graphics.h"
#include "engine/scene/pointer.h"

namespace ui {

using namespace scene;

/// Shows its states through the animator beside it, as far as that has them: Pressed, Disabled, Focused, On. It has a
/// frame while it is focused, if the animator has nothing for that.
class Control : public Component {
 public:
  bool IsInteractable() const { return _isInteractable; }
  void SetInteractable(bool isInteractable);

  void OnPress(const Pointer&) override { ShowState("Pressed", _isInteractable); }
  void OnRelease(const Pointer&) override { ShowState("Pressed", false); }
  void OnSlide(const Pointer&, bool isBack) override { ShowState("Pressed", isBack && _isInteractable); }
  void Draw(draw::Canvas& canvas) override;

  /// Whether the player can write here. It then keeps the focus while a button is pressed.
  virtual bool TakesText() const { return false; }

  // From the keyboard, which has one control in its focus.
  virtual void OnFocus(bool isFocused);
  virtual bool OnKey(device::Key key, bool isShifted);  // false leaves it to others
  virtual void OnText(std::string_view) {}
  virtual void OnComposition(std::string_view) {}

 protected:
  Control();

  bool IsFocused() const { return _isFocused; }
  void ShowState(std::string_view name, bool isOn);

 private:
  Animator* _animator;
  bool _isFocused = false;
  Setting<bool> _isInteractable{"interactable", true};
};

class Button : public Control {
 public:
  Button();

  core::Event<> Clicked;

  void SetText(std::string_view text) { _label->SetText(text); }

  void OnClick(const Pointer&) override;

 private:
  OptionalChild<Text> _label{"label"};
};

class Toggle : public Control {
 public:
  Toggle() { ShowState("On", _isOn); }

  core::Event<bool> Changed;

  bool IsOn() const { return _isOn; }
  void Set(bool isOn);  // raises Changed if it does change
  void SetQuietly(bool isOn);

  void OnClick(const Pointer&) override;

 private:
  Setting<bool> _isOn{"on"};
};

/// A value between two others, from left to right. Its template may have a node "knob" and a box "bar".
class Slider : public Control {
 public:
  core::Event<float> Changed;
  core::Event<> Released;

  void SetRange(float from, float to);
  float Value() const { return _value; }
  void Set(float value);  // raises Changed if it does change
  void SetQuietly(float value);

  void OnLayout() override;
  void OnClick(const Pointer& pointer) override;
  bool OnDragBegin(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override { Follow(pointer); }
  void OnDragEnd(const Pointer&) override { Released.Raise(); }
  bool OnKey(device::Key key, bool isShifted) override;

 private:
  void Follow(const Pointer& pointer);

  OptionalChild<Node> _knob{"knob"};
  OptionalChild<Box> _bar{"bar"};
  Setting<float> _from{"from"};
  Setting<float> _to{"to", 1};
  Setting<float> _step{"step"};
  Setting<float> _value{"value", _from};
};

}  // namespace ui
