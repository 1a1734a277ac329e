#pragma once

#include "engine/scene/animator.h"
#include "in_game_notifications_scheduler.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// One hint.
class InGameNotificationComponent : public Component {
 public:
  const InGameNotificationConfigData& Data() const { return _data; }

  void Show(const InGameNotificationConfigData& data);

  /// Lets it go, and ends it.
  Task<> HideImmediate();

  void OnStart() override;

 private:
  Task<> Shake();

  Child<Animator> _animator{"animator"};
  Child<LocalizedText> _text{"text"};
  InGameNotificationConfigData _data;
};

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
