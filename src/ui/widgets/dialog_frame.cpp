#include "dialog_frame.h"

namespace client {

DialogFrame::DialogFrame() {
  _keyboard->HeightChanged.Add(this, &DialogFrame::MakeRoom);
  _panel->Set(Property::Y, -_keyboard->Height() / 2);
}

void DialogFrame::MakeRoom(float keyboardHeight) {
  constexpr float Seconds = 0.2f;
  _moving.Kill();
  _moving = Play(Change(*_panel, Property::Y, -keyboardHeight / 2, Seconds));
}

void DialogFrame::ShowCloseButtonAfter(int seconds) {
  ShowCloseButton(false);
  _closeTimer->SetActive(true);
  _closeSeconds->RunForSeconds(seconds, [this] { ShowCloseButton(true); });
}

void DialogFrame::ShowCloseButton(bool isShown) {
  _closeSeconds->Cancel();
  _closeTimer->SetActive(false);
  _close->SetActive(isShown);
}

}  // namespace client
