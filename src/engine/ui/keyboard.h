#pragma once

#include "controls.h"
#include "engine/scene/stage.h"

namespace ui {

/// Sends keys and text to the control that has the focus. Also reports the height of the on-screen keyboard.
class Keyboard : public core::Service {
 public:
  Keyboard();

  /// Returns the control that has the focus, or null if there is none or it is no longer visible.
  Control* FocusedControl() const;
  void Focus(Control* control);

  /// Moves the focus to the next or the previous control of type T that the player could tap. If there is none, removes
  /// the focus.
  template <class T = Control>
  void FocusNext(bool isBackward = false) {
    FocusNext([](Control& control) { return dynamic_cast<T*>(&control) != nullptr; }, isBackward);
  }

  /// Removes the focus, which also hides the on-screen keyboard.
  void Hide() { Focus(nullptr); }

  /// The height of the on-screen keyboard in layout units, or 0 if there is none.
  float Height() const { return _height; }
  core::Event<float> HeightChanged;

  /// Raised for keys that no control has handled, except Back, so that the open screen can handle them.
  core::Event<device::Key> UnhandledKey;

  // Called for input from the device.
  bool OnKey(device::Key key, bool isShifted);  // returns false if nothing handles the key
  void OnText(std::string_view text);
  void OnComposition(std::string_view text);
  void SetHeight(float height);

 private:
  bool IsOnScreenKeyboardOpen() const { return _height > 0; }
  void FocusNext(bool (*isCandidate)(Control&), bool isBackward);
  bool CanReceiveKeys(const Control& control) const;

  core::Inject<Stage> _stage;
  core::WeakRef<Control> _focusedControl;
  float _height = 0;
};

}  // namespace ui
