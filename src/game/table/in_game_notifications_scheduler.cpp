#include "in_game_notifications_scheduler.h"

#include "in_game_notifications_controller.h"
#include "runtime/time_service.h"

namespace client {

void InGameNotificationsScheduler::ScheduleInGameNotification(InGameNotificationConfigData data,
                                                              std::int64_t timestampMs) {
  std::erase_if(_scheduledItems, [&](const Scheduled& other) {
    return other.data.InGameNotificationType == data.InGameNotificationType;
  });
  _scheduledItems.push_back({timestampMs, std::move(data)});
}

void InGameNotificationsScheduler::HideNotifications(InGameNotificationType type) {
  std::erase_if(_scheduledItems, [type](const Scheduled& item) { return item.data.InGameNotificationType == type; });
  if (std::erase_if(_shown, [type](const auto& data) { return data.InGameNotificationType == type; }) > 0) {
    Present();
  }
}

void InGameNotificationsScheduler::EnableController(InGameNotificationsController& controller) {
  _controllers.push_back(&controller);
  Present();
}

void InGameNotificationsScheduler::DisableController(InGameNotificationsController& controller) {
  std::erase(_controllers, &controller);
  controller.Show(nullptr);
  Present();
}

void InGameNotificationsScheduler::OnTick() {
  if (_scheduledItems.empty() || _controllers.empty()) {
    return;
  }
  auto due = std::ranges::find_if(
      _scheduledItems, [now = _timeService->ServerTimestampMs()](const auto& item) { return item.timestampMs <= now; });
  if (due == _scheduledItems.end()) {
    return;
  }
  InGameNotificationConfigData data = std::move(due->data);
  _scheduledItems.erase(due);
  if (std::erase(_shown, data) == 0 && data.ShowDuration > 0) {
    Start(HideAfterDelay(data));
  }
  _shown.push_back(std::move(data));
  Present();
}

Task<> InGameNotificationsScheduler::HideAfterDelay(InGameNotificationConfigData data) {
  co_await Delay(data.ShowDuration);
  std::erase(_shown, data);
  Present();
}

/// Only the place that matters most has the hint.
void InGameNotificationsScheduler::Present() {
  auto first = std::ranges::max_element(_controllers, {}, &InGameNotificationsController::Priority);
  for (InGameNotificationsController* controller : _controllers) {
    controller->Show(controller == *first && !_shown.empty() ? &_shown.back() : nullptr);
  }
}

}  // namespace client
