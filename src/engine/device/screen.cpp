#include "screen.h"

#include <utility>

namespace device {

void Screen::TakeInput(InputListener& listener, double) {
  float keyboard = _isWriting ? _keyboard : 0;
  if (std::exchange(_shownKeyboard, keyboard) != keyboard) {
    listener.OnKeyboard(keyboard);
  }
}

}  // namespace device
