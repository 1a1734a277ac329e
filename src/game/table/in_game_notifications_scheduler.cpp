#include "in_game_notifications_scheduler.h"

#include "in_game_notifications_controller.h"
#include "runtime/time_service.h"

namespace client {

void InGameNotificationsScheduler::ScheduleInGameNotification(InGameNotificationConfigData data,
                                                              std::int64_t timestampMs) {
  std::erase_if(_scheduledItems, [&](const ScheduledNotification& other) {
    return other.data.InGameNotificationType == data.InGameNotificationType;
  });
  _scheduledItems.push_back({timestampMs, std::move(data)});
}

void InGameNotificationsScheduler::HideNotifications(InGameNotificationType type) {
  std::erase_if(_scheduledItems,
                [type](const ScheduledNotification& item) { return item.data.InGameNotificationType == type; });
  if (std::erase_if(_activeNotifications, [type](const auto& data) { return data.InGameNotificationType == type; }) >
      0) {
    ShowLatestNotification();
  }
}

void InGameNotificationsScheduler::EnableController(InGameNotificationsController& controller) {
  _controllers.push_back(&controller);
  ShowLatestNotification();
}

void InGameNotificationsScheduler::DisableController(InGameNotificationsController& controller) {
  std::erase(_controllers, &controller);
  controller.Show(nullptr);
  ShowLatestNotification();
}

void InGameNotificationsScheduler::OnTick() {
  if (_scheduledItems.empty() || _controllers.empty()) {
    return;
  }
  auto dueItem = std::ranges::find_if(
      _scheduledItems, [now = _timeService->ServerTimestampMs()](const auto& item) { return item.timestampMs <= now; });
  if (dueItem == _scheduledItems.end()) {
    return;
  }
  InGameNotificationConfigData data = std::move(dueItem->data);
  _scheduledItems.erase(dueItem);
  if (std::erase(_activeNotifications, data) == 0 && data.ShowDuration > 0) {
    Start(HideAfterDelay(data));
  }
  _activeNotifications.push_back(std::move(data));
  ShowLatestNotification();
}

Task<> InGameNotificationsScheduler::HideAfterDelay(InGameNotificationConfigData data) {
  co_await Delay(data.ShowDuration);
  std::erase(_activeNotifications, data);
  ShowLatestNotification();
}

/// Only the controller with the highest priority shows the hint.
void InGameNotificationsScheduler::ShowLatestNotification() {
  auto topController = std::ranges::max_element(_controllers, {}, &InGameNotificationsController::Priority);
  for (InGameNotificationsController* controller : _controllers) {
    controller->Show(controller == *topController && !_activeNotifications.empty() ? &_activeNotifications.back()
                                                                                   : nullptr);
  }
}

}  // namespace client
