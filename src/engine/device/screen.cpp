#include "screen.h"

#include <chrono>
#include <thread>
#include <utility>

namespace device {

void Screen::TakeInput(InputListener& listener, double seconds) {
  std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
  float keyboard = _isWriting ? _keyboard : 0;
  if (std::exchange(_shownKeyboard, keyboard) != keyboard) {
    listener.OnKeyboard(keyboard);
  }
}

}  // namespace device
