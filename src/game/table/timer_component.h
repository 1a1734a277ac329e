#pragma once

#include "client.h"
#include "data/room_update.h"
#include "engine/scene/animator.h"
#include "engine/scene/curve.h"
#include "engine/scene/graphics.h"

namespace client {

class SoundsAndVibrations;
class TimeService;

/// What is left of a player's time, as a ring that goes by the clock of the server. That of this player himself ticks
/// in the end, see turn_warnings.h.
class TimerComponent : public Component {
 public:
  /// Without a time there is no ring. One that blinks begins to do so after some seconds.
  void SetState(const std::optional<data::TimerDataResponse>& timer, bool isSelfPlayerTimer, bool blink = false);

  void OnUpdate() override;

 private:
  void Warn(double passed, double share);

  Inject<SoundsAndVibrations> _sounds;
  Inject<TimeService> _timeService;
  Child<Animator> _animator{"animator"};
  Child<Node> _particleEffect{"particleEffect"};
  Child<Box> _ring{"ring"};
  Setting<Gradient> _colours{"colours"};
  data::TimerDataResponse _timer;
  bool _isSelfPlayerTimer = false;
  bool _blinks = false;
  bool _hasVibrated = false;
  int _lastTick = 0;  // in seconds of this time
};

}  // namespace client
