#pragma once

#include "engine/device/input.h"
#include "engine/scene/animator.h"
#include "engine/scene/graphics.h"
#include "engine/scene/pointer.h"

namespace ui {

using namespace scene;

/// Base class of buttons and other controls. If the node has an Animator, its Pressed, Disabled, Focused and On flags
/// show the state of the control. Without a Focused flag, the control draws a frame while it has the focus.
class Control : public Component {
 public:
  bool IsInteractable() const { return _isInteractable; }
  void SetInteractable(bool isInteractable);

  void OnPress(const Pointer&) override { ShowState("Pressed", _isInteractable); }
  void OnRelease(const Pointer&) override { ShowState("Pressed", false); }
  void OnEnterOrLeave(const Pointer&, bool isInside) override { ShowState("Pressed", isInside && _isInteractable); }
  void Draw(draw::Canvas& canvas) override;

  /// Returns true if the player can type into the control. Such a control keeps the focus when the player taps a
  /// button.
  virtual bool AcceptsText() const { return false; }

  // Called by the Keyboard for the control that has the focus.
  virtual void OnFocus(bool isFocused);
  virtual bool OnKey(device::Key key, bool isShifted);  // returns false if the key is not handled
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

  void SetText(std::string_view text) { _label->SetText(text); }  // only if its template has a label

  void OnClick(const Pointer&) override;

 private:
  OptionalChild<Text> _label{"label"};
};

class Toggle : public Control {
 public:
  Toggle() { ShowState("On", _isOn); }

  core::Event<bool> Changed;

  bool IsOn() const { return _isOn; }
  void Set(bool isOn);  // raises Changed if the value changes
  void SetWithoutNotifying(bool isOn);

  void OnClick(const Pointer&) override;

 private:
  Setting<bool> _isOn{"on"};
};

/// Lets the player choose a value from a range. In its template, a node with the id knob and a Box with the id bar show
/// the value. Both are optional.
class Slider : public Control {
 public:
  core::Event<float> Changed;
  core::Event<> ChangeFinished;

  void SetRange(float from, float to);
  float Value() const { return _value; }
  void Set(float value);  // raises Changed if the value changes
  void SetWithoutNotifying(float value);

  void OnLayout() override;
  void OnClick(const Pointer& pointer) override;
  bool OnDragBegin(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override { SetFromPointer(pointer); }
  void OnDragEnd(const Pointer&) override { ChangeFinished.Raise(); }
  bool OnKey(device::Key key, bool isShifted) override;

 private:
  void SetFromPointer(const Pointer& pointer);

  OptionalChild<Node> _knob{"knob"};
  OptionalChild<Box> _bar{"bar"};
  Setting<float> _from{"from"};
  Setting<float> _to{"to", 1};
  Setting<float> _step{"step"};
  Setting<float> _value{"value", _from};
};

}  // namespace ui
