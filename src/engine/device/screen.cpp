#include "screen.h"

#include <chrono>
#include <thread>
#include <utility>

namespace device {

void Screen::PollInput(InputListener& listener, double timeoutSeconds) {
  std::this_thread::sleep_for(std::chrono::duration<double>(timeoutSeconds));
  float keyboardHeight = _hasTextInput ? _keyboardHeight : 0;
  if (std::exchange(_reportedKeyboardHeight, keyboardHeight) != keyboardHeight) {
    listener.OnKeyboardHeightChanged(keyboardHeight);
  }
}

}  // namespace device
