#pragma once

#include "in_game_notification_component.h"
#include "in_game_notifications_scheduler.h"

namespace client {

/// A place where hints about the current game appear. If several of these controllers are enabled, the scheduler uses
/// the one with the highest priority.
class InGameNotificationsController : public Component {
 public:
  int Priority() const { return _priority; }

  /// Replaces the current hint, or only hides it if `data` is null.
  void SetNotification(const InGameNotificationConfigData* data);

  void OnEnable() override { _scheduler->EnableController(*this); }
  void OnDisable() override { _scheduler->DisableController(*this); }

 private:
  Inject<InGameNotificationsScheduler> _scheduler;
  Setting<int> _priority{"priority", 1};
  WeakRef<InGameNotificationComponent> _currentNotification;
};

}  // namespace client
