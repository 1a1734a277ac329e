#pragma once

#include "data/room_update.h"
#include "engine/scene/animator.h"
#include "timer_component.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// A tournament opponent whose identity is still hidden. Shows only their remaining time and whether they are ready.
class AnonymizedPlayer : public Component {
 public:
  /// Null hides the component.
  void SetState(const data::RoomUpdatePlayerData* player);

 private:
  Child<Animator> _animator{"animator"};
  Child<TimerComponent> _timer{"timer"};
  Child<Animator> _readyMark{"playerReady"};
  Child<LocalizedText> _readyLabel{"readyLabel"};
};

}  // namespace client
