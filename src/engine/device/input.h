#pragma once

#include <string_view>

namespace device {

enum class FingerPhase { Down, Move, Up, Cancelled };

/// Keys that do not enter text. Shortcuts such as Ctrl+C are reported as the keys Copy, Cut and so on.
enum class Key { Back, Enter, Tab, Backspace, Delete, Left, Right, Up, Down, Home, End, SelectAll, Copy, Cut, Paste };

/// Receives the input and the window events of a Screen.
class InputListener {
 public:
  virtual ~InputListener() = default;

  /// Positions are fractions of the screen size. Fingers are numbered from 0 to 9. The mouse is finger 0.
  virtual void OnFinger(FingerPhase, int /*finger*/, float /*x*/, float /*y*/) {}
  virtual void OnWheel(float /*x*/, float /*y*/, float /*steps*/) {}

  virtual void OnKey(Key, bool /*isDown*/, bool /*isShifted*/) {}
  virtual void OnText(std::string_view) {}
  virtual void OnComposition(std::string_view) {}  // text that an input method has not committed yet

  /// `height` is the fraction of the screen that the on-screen keyboard covers.
  virtual void OnKeyboardHeightChanged(float /*height*/) {}

  virtual void OnFocus(bool /*isFocused*/) {}
  virtual void OnPause(bool /*isPaused*/) {}
  virtual void OnExposed() {}  // the screen must be redrawn
  virtual void OnLowMemory() {}
  virtual void OnQuit() {}
};

}  // namespace device
