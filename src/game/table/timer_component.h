#pragma once

#include "client.h"
#include "data/room_update.h"
#include "engine/scene/animator.h"
#include "engine/scene/curve.h"
#include "engine/scene/graphics.h"

namespace client {

class SoundsAndVibrations;
class TimeService;

/// Shows a player's remaining time as a ring, based on server time. The local player's timer also ticks and vibrates
/// near the end; see turn_warnings.h.
class TimerComponent : public Component {
 public:
  /// Hides the ring if `timer` is empty. If the player only waits for the others, the ring starts blinking after a few
  /// seconds.
  void SetState(const std::optional<data::TimerDataResponse>& timer, bool isSelfPlayerTimer,
                bool isWaitingForOthers = false);

  void OnUpdate() override;

 private:
  void PlayTimeWarnings(double elapsedSeconds, double progress);

  Inject<SoundsAndVibrations> _sounds;
  Inject<TimeService> _timeService;
  Child<Animator> _animator{"animator"};
  Child<Node> _particleEffect{"particleEffect"};
  Child<Box> _ring{"ring"};
  Setting<Gradient> _gradient{"colours"};
  data::TimerDataResponse _timer;
  bool _isSelfPlayerTimer = false;
  bool _isWaitingForOthers = false;
  bool _hasVibrated = false;
  int _lastTick = 0;  // in seconds since the timer started
};

}  // namespace client
