#include "in_game_notifications_controller.h"

namespace client {

void InGameNotificationsController::Show(const InGameNotificationConfigData* data) {
  if (_currentNotification && data && _currentNotification->Data() == *data) {
    return;
  }
  if (_currentNotification) {
    Start(_currentNotification->HideImmediate());
    _currentNotification = {};
  }
  if (data) {
    _currentNotification = &Make<InGameNotificationComponent>(GetNode());
    _currentNotification->Show(*data);
  }
}

}  // namespace client
