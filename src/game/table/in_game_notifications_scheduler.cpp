/*
 * Moves hints from a scheduled list to an active list and shows the newest active one. OnTick
 * activates hints when server time reaches them, and ShowLatestNotification passes the last one to
 * the controller with the highest priority and null to the others. Whatever changes the active
 * list or the controllers must call it afterwards, or the display goes stale.
 */
#include "in_game_notifications_scheduler.h"

#include "in_game_notifications_controller.h"
#include "runtime/time_service.h"

namespace client {

void InGameNotificationsScheduler::ScheduleInGameNotification(InGameNotificationConfigData data,
                                                              std::int64_t timestampMs) {
  // Only waiting hints are replaced here; an active hint of the same type stays until it expires
  // or is hidden.
  std::erase_if(_scheduledItems, [&](const ScheduledNotification& other) {
    return other.data.InGameNotificationType == data.InGameNotificationType;
  });
  _scheduledItems.push_back({timestampMs, std::move(data)});
}

void InGameNotificationsScheduler::HideNotifications(InGameNotificationType type) {
  auto hasType = [type](const InGameNotificationConfigData& data) { return data.InGameNotificationType == type; };
  std::erase_if(_scheduledItems, [&](const ScheduledNotification& item) { return hasType(item.data); });
  std::size_t removedCount = std::erase_if(_activeNotifications, hasType);
  if (removedCount > 0) {
    ShowLatestNotification();
  }
}

void InGameNotificationsScheduler::EnableController(InGameNotificationsController& controller) {
  _controllers.push_back(&controller);
  ShowLatestNotification();
}

void InGameNotificationsScheduler::DisableController(InGameNotificationsController& controller) {
  std::erase(_controllers, &controller);
  // The controller is no longer in the list, so ShowLatestNotification would not reach it; its
  // hint has to be cleared here.
  controller.SetNotification(nullptr);
  ShowLatestNotification();
}

void InGameNotificationsScheduler::OnTick() {
  if (_scheduledItems.empty() || _controllers.empty()) {
    return;
  }
  std::int64_t now = _timeService->ServerTimestampMs();
  // Takes one due hint per tick, the first in scheduling order rather than the one with the
  // earliest time. If two are due, the second follows on the next tick and ends up on top.
  auto dueItem = std::ranges::find_if(_scheduledItems,
                                      [now](const ScheduledNotification& item) { return item.timestampMs <= now; });
  if (dueItem == _scheduledItems.end()) {
    return;
  }
  InGameNotificationConfigData data = std::move(dueItem->data);
  _scheduledItems.erase(dueItem);
  bool isAlreadyActive = std::ranges::find(_activeNotifications, data) != _activeNotifications.end();
  bool hasTimeLimit = data.ShowDuration > 0;
  if (hasTimeLimit && !isAlreadyActive) {  // if it is active, its time is already running
    Start(HideAfterDelay(data));
  }
  std::erase(_activeNotifications, data);  // moves it to the end of the list
  _activeNotifications.push_back(std::move(data));
  ShowLatestNotification();
}

Task<> InGameNotificationsScheduler::HideAfterDelay(InGameNotificationConfigData data) {
  co_await Delay(data.ShowDuration);
  // Finds the hint by value, since positions shift while the delay runs. If it was hidden in the
  // meantime, nothing is erased.
  std::erase(_activeNotifications, data);
  ShowLatestNotification();
}

/// Shows the latest hint, if any, in the controller with the highest priority.
void InGameNotificationsScheduler::ShowLatestNotification() {
  const InGameNotificationConfigData* latest = _activeNotifications.empty() ? nullptr : &_activeNotifications.back();
  // With no controllers this is the end iterator, but the loop then has no passes and never
  // dereferences it. On equal priorities, the controller enabled first wins.
  auto topController = std::ranges::max_element(_controllers, {}, &InGameNotificationsController::Priority);
  for (InGameNotificationsController* controller : _controllers) {
    controller->SetNotification(controller == *topController ? latest : nullptr);
  }
}

}  // namespace client
