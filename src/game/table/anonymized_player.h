#pragma once

#include "data/room_update.h"
#include "engine/scene/animator.h"
#include "timer_component.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// An opponent in a tournament before he shows his face. One sees how much time he has, and whether he is ready.
class AnonymizedPlayer : public Component {
 public:
  /// None if there is nobody of that kind.
  void SetState(const data::RoomUpdatePlayerData* player);

 private:
  Child<Animator> _animator{"animator"};
  Child<TimerComponent> _timer{"timer"};
  Child<Animator> _playerReady{"playerReady"};
  Child<LocalizedText> _readyLabel{"readyLabel"};
};

}  // namespace client
