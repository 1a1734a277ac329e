#pragma once

#include <string>

#include "client.h"
#include "engine/core/scope.h"

namespace client {

class InGameNotificationsController;
class TimeService;

/// Hints of one type take each other's place.
enum class InGameNotificationType { FirstMove = 0, TimerIsLow = 1, GameAdvice = 2 };

/// Something that the player had better know about his game.
struct InGameNotificationConfigData {
  client::InGameNotificationType InGameNotificationType = client::InGameNotificationType::GameAdvice;
  std::string Key;
  float ShowDuration = 0;  // in seconds, as is the other; 0 is until somebody hides it
  float DelayBeforeShake = 0;

  bool operator==(const InGameNotificationConfigData&) const = default;
};

/// Gives hints when their time has come. The newest is to be seen; when it goes, the one before comes back.
class InGameNotificationsScheduler : public Service {
 public:
  /// Of each type one is to come at the most: the last. The time is that of the server.
  void ScheduleInGameNotification(InGameNotificationConfigData data, std::int64_t timestampMs);

  /// Those that are shown, and those to come.
  void HideNotifications(InGameNotificationType type);

  // The places where hints may stand. They wait while there is none.
  void EnableController(InGameNotificationsController& controller);
  void DisableController(InGameNotificationsController& controller);

  void OnTick() override;

 private:
  struct Scheduled {
    std::int64_t timestampMs;
    InGameNotificationConfigData data;
  };

  Task<> HideAfterDelay(InGameNotificationConfigData data);
  void Present();

  Inject<TimeService> _timeService;
  std::vector<InGameNotificationsController*> _controllers;
  std::vector<Scheduled> _scheduledItems;
  std::vector<InGameNotificationConfigData> _shown;  // the newest is the last
};

}  // namespace client
