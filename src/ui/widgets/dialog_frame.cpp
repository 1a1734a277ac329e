#include "dialog_frame.h"

namespace client {

void DialogFrame::ShowCloseButtonAfter(int seconds, std::function<void()> then) {
  ShowCloseButton(false);
  _closeTimer->SetActive(true);
  _closeSeconds->RunForSeconds(seconds, [this, then = std::move(then)] {
    ShowCloseButton(true);
    if (then) {
      then();
    }
  });
}

void DialogFrame::ShowCloseButton(bool isShown) {
  _closeSeconds->Cancel();
  _closeTimer->SetActive(false);
  _close->SetActive(isShown);
}

}  // namespace client
