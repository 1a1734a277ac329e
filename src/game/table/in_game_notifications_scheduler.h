#pragma once

#include <string>

#include "client.h"
#include "engine/core/scope.h"

namespace client {

class InGameNotificationsController;
class TimeService;

/// What a hint is about. `FirstMove` asks where to play the selected card.
enum class InGameNotificationType { FirstMove = 0, TimerIsLow = 1, GameAdvice = 2 };

/// The text and the timing of a hint about the current game.
struct InGameNotificationConfigData {
  client::InGameNotificationType InGameNotificationType = client::InGameNotificationType::GameAdvice;
  std::string Key;
  float ShowDuration = 0;      // in seconds; if 0, the hint stays until HideNotifications is called
  float DelayBeforeShake = 0;  // in seconds

  bool operator==(const InGameNotificationConfigData&) const = default;
};

/// Shows hints about the current game at their scheduled times. Only the latest hint is visible; when it expires, the
/// previous one reappears.
class InGameNotificationsScheduler : public Service {
 public:
  /// Schedules a hint, replacing any scheduled hint of the same type. `timestampMs` is in server time.
  void ScheduleInGameNotification(InGameNotificationConfigData data, std::int64_t timestampMs);

  /// Removes all hints of this type, visible or scheduled.
  void HideNotifications(InGameNotificationType type);

  // Scheduled hints wait while no controller is enabled.
  void EnableController(InGameNotificationsController& controller);
  void DisableController(InGameNotificationsController& controller);

  void OnTick() override;

 private:
  struct ScheduledNotification {
    std::int64_t timestampMs;
    InGameNotificationConfigData data;
  };

  Task<> HideAfterDelay(InGameNotificationConfigData data);
  void ShowLatestNotification();

  Inject<TimeService> _timeService;
  std::vector<InGameNotificationsController*> _controllers;
  std::vector<ScheduledNotification> _scheduledItems;
  std::vector<InGameNotificationConfigData> _activeNotifications;  // newest last
};

}  // namespace client
