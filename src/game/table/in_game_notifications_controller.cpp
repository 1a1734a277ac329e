#include "in_game_notifications_controller.h"

namespace client {

void InGameNotificationsController::Show(const InGameNotificationConfigData* data) {
  if (_shown && data && _shown->Data() == *data) {
    return;
  }
  if (Ref<InGameNotificationComponent> old = std::exchange(_shown, {})) {
    Start(old->HideImmediate());
  }
  if (data) {
    _shown = &Make<InGameNotificationComponent>(GetNode());
    _shown->Show(*data);
  }
}

}  // namespace client
