#pragma once

#include "controls.h"
#include "engine/scene/stage.h"

namespace ui {

/// Takes what is typed to the control that has the focus, and knows how much of the stage the keyboard of a phone
/// covers.
class Keyboard : public core::Service {
 public:
  Keyboard();

  /// None if there is no such control, or nobody sees it any more.
  Control* Focused() const;
  void Focus(Control* control);

  /// Goes on to the next T that a finger could reach, or back.
  template <class T = Control>
  void FocusNext(bool isBack = false) {
    FocusNext([](Control& control) { return dynamic_cast<T*>(&control) != nullptr; }, isBack);
  }

  /// Nobody writes any more. The keyboard leaves the screen.
  void Hide() { Focus(nullptr); }

  /// In units, from the lower edge of the stage. 0 if there is none.
  float Height() const { return _height; }
  core::Event<float> HeightChanged;

  /// A key that no control has needed, for the screen that is open.
  core::Event<device::Key> KeyLeft;

  // From the device.
  bool OnKey(device::Key key, bool isShifted);  // false if nobody needs it
  void OnText(std::string_view text);
  void OnComposition(std::string_view text);
  void SetHeight(float height);

 private:
  void FocusNext(bool (*isRight)(Control&), bool isBack);

  core::Inject<Stage> _stage;
  core::Ref<Control> _focused;
  float _height = 0;
};

}  // namespace ui
