#include "screen.h"

#include <chrono>
#include <thread>

namespace device {

/// Without a display, the only input is the height of a simulated keyboard.
void Screen::PollInput(InputListener& listener, double timeoutSeconds) {
  std::this_thread::sleep_for(std::chrono::duration<double>(timeoutSeconds));
  float keyboardHeight = _hasTextInput ? _keyboardHeight : 0;
  if (keyboardHeight != _reportedKeyboardHeight) {
    _reportedKeyboardHeight = keyboardHeight;
    listener.OnKeyboardHeightChanged(keyboardHeight);
  }
}

}  // namespace device
