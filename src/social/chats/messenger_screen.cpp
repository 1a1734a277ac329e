/*
 * Opens and closes a panel, with the animator's "IsShow" flag as the record of whether it is open.
 */
#include "messenger_screen.h"

namespace client {

MessengerScreen::MessengerScreen() {
  _openButton->Clicked.Add(this, [this] { SetOpen(!IsOpen()); });
  _backgroundButton->Clicked.Add(this, [this] { SetOpen(false); });
  _backgroundButton->SetActive(false);
  _panel->SetActive(false);
}

void MessengerScreen::SetOpen(bool isOpen) {
  _backgroundButton->SetActive(isOpen);
  _panel->SetActive(true);  // also during the closing animation
  Start(AnimatePanel(isOpen));
}

Task<> MessengerScreen::AnimatePanel(bool isOpen) {
  co_await _animator->Set("IsShow", isOpen);
  // Reads the flag again instead of using `isOpen`, because the player may have tapped again
  // during the animation.
  _panel->SetActive(IsOpen());
}

}  // namespace client
