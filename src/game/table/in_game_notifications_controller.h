#pragma once

#include "in_game_notification_component.h"
#include "in_game_notifications_scheduler.h"

namespace client {

/// A place for hints. Of several that can be seen, the one with the highest priority has them.
class InGameNotificationsController : public Component {
 public:
  int Priority() const { return _priority; }

  /// None to show nothing.
  void Show(const InGameNotificationConfigData* data);

  void OnEnable() override { _scheduler->EnableController(*this); }
  void OnDisable() override { _scheduler->DisableController(*this); }

 private:
  Inject<InGameNotificationsScheduler> _scheduler;
  Setting<int> _priority{"priority", 1};
  Ref<InGameNotificationComponent> _shown;
};

}  // namespace client
