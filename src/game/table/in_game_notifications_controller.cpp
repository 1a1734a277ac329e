/*
 * Keeps at most one current hint and swaps it on request.
 */
#include "in_game_notifications_controller.h"

namespace client {

void InGameNotificationsController::SetNotification(const InGameNotificationConfigData* data) {
  // The scheduler repeats its calls whenever its state changes, so equal data must not restart the
  // animation.
  if (_currentNotification && data && _currentNotification->Data() == *data) {
    return;
  }
  if (_currentNotification) {
    Start(_currentNotification->HideImmediate());  // fades it out
    _currentNotification = {};
  }
  if (data) {
    _currentNotification = &Make<InGameNotificationComponent>(GetNode());
    _currentNotification->Show(*data);
  }
}

}  // namespace client
