#pragma once

#include "engine/scene/animator.h"
#include "in_game_notifications_scheduler.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// A hint about the current game.
class InGameNotificationComponent : public Component {
 public:
  const InGameNotificationConfigData& Data() const { return _data; }

  void Show(const InGameNotificationConfigData& data);

  /// Fades the hint out and destroys it.
  Task<> HideImmediate();

  void OnStart() override;

 private:
  Task<> Shake();

  Child<Animator> _animator{"animator"};
  Child<LocalizedText> _text{"text"};
  InGameNotificationConfigData _data;
};

}  // namespace client
