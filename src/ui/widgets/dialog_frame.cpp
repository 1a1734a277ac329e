#include "dialog_frame.h"

namespace client {

DialogFrame::DialogFrame() {
  _keyboard->HeightChanged.Add(this, &DialogFrame::OnKeyboardHeightChanged);
  _panel->Set(Property::Y, -_keyboard->Height() / 2);
}

/// Moves the panel by half the height of the keyboard, which centres it in the area above.
void DialogFrame::OnKeyboardHeightChanged(float keyboardHeight) {
  constexpr float MoveSeconds = 0.2f;
  _moveMotion.Kill();
  _moveMotion = Play(AnimateProperty(*_panel, Property::Y, -keyboardHeight / 2, MoveSeconds));
}

void DialogFrame::ShowCloseButtonAfter(int seconds) {
  ShowCloseButton(false);
  _closeTimer->SetActive(true);
  _closeCountdown->RunForSeconds(seconds, [this] { ShowCloseButton(true); });
}

void DialogFrame::ShowCloseButton(bool isShown) {
  _closeCountdown->Cancel();
  _closeTimer->SetActive(false);
  _closeButton->SetActive(isShown);
}

}  // namespace client
