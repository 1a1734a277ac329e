#pragma once

#include <string_view>

namespace device {

enum class FingerPhase { Down, Move, Up, Cancelled };

/// What is no text. Shortcuts of the desktop count as the keys that some keyboards have for them.
enum class Key { Back, Enter, Tab, Backspace, Delete, Left, Right, Up, Down, Home, End, SelectAll, Copy, Cut, Paste };

/// Hears what the player and the system do to a screen.
class InputListener {
 public:
  virtual ~InputListener() = default;

  /// The place is given as shares of the screen. The mouse is finger 0.
  virtual void OnFinger(FingerPhase, int /*finger*/, float /*x*/, float /*y*/) {}
  virtual void OnWheel(float /*x*/, float /*y*/, float /*steps*/) {}

  virtual void OnKey(Key, bool /*isDown*/, bool /*isShifted*/) {}
  virtual void OnText(std::string_view) {}
  virtual void OnComposition(std::string_view) {}  // what an input method is still writing

  /// The keyboard on the screen now covers this share of it, from below.
  virtual void OnKeyboard(float /*height*/) {}

  virtual void OnFocus(bool /*isFocused*/) {}
  virtual void OnPause(bool /*isPaused*/) {}
  virtual void OnUncovered() {}  // what was shown may be gone
  virtual void OnLowMemory() {}
  virtual void OnQuit() {}
};

}  // namespace device
