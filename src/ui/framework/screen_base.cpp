/*
 * Close takes the screen off the controller's stack, which calls OnRemove; that raises Closed once
 * and begins closing the view.
 */
#include "screen_base.h"

#include "services/analytics/anal_service.h"

namespace client {

void ScreenBase::Close() { _uiController->RemoveFromStack(*this); }

void ScreenBase::OnActivate() {
  SetActive(true);
  AnimateIn();
  _analytics->LogScreenShown(ClassName());
}

void ScreenBase::OnRemove() {
  if (_isRemoved) {
    return;
  }
  _isRemoved = true;
  Closed.Raise();
  BeginClosing();
}

}  // namespace client
