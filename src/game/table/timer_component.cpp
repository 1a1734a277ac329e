#include "timer_component.h"

#include "engine/scene/stage.h"
#include "runtime/time_service.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "turn_warnings.h"

namespace client {

void TimerComponent::SetState(const std::optional<data::TimerDataResponse>& timer, bool isSelfPlayerTimer, bool blink) {
  _timer = timer.value_or(data::TimerDataResponse());
  _isSelfPlayerTimer = isSelfPlayerTimer;
  _blinks = blink;
  _hasVibrated = false;
  if (timer) {
    OnUpdate();  // before it shows, or it would begin to blink like the last one
  }
  SetActive(timer.has_value());
}

void TimerComponent::OnUpdate() {
  Stage::Slowly slowly(GetStage());
  constexpr double SecondsBeforeBlinking = 4.999;
  double passed = static_cast<double>(_timeService->ServerTimestampMs() - _timer.StartTime * 1000) / 1000;
  auto length = static_cast<double>(_timer.Duration());
  double share = length > 0 ? std::clamp(passed / length, 0.0, 1.0) : 1;
  bool isRunning = share < 0.99;
  _particleEffect->SetActive(isRunning);
  _animator->Set("Blink", _blinks && passed > SecondsBeforeBlinking);
  if (isRunning) {
    _animator->Set("Cooldown", static_cast<float>(share));
    _ring->SetAmount(static_cast<float>(1 - share));
    _ring->SetFill((*_colours)(static_cast<float>(share)));
    Warn(passed, share);
  }
}

/// Nobody hears the time of others, nor his own once he is ready and only waits for them.
void TimerComponent::Warn(double passed, double share) {
  if (!_isSelfPlayerTimer || _blinks) {
    return;
  }
  int tick = static_cast<int>(passed);
  if (std::exchange(_lastTick, tick) != tick && share > TimerFractionForTimerEndEffect) {
    _sounds->Play(SoundType::ReelTick);
  }
  if (share > TimerFractionForVibration && !std::exchange(_hasVibrated, true)) {
    _sounds->Vibrate(100, device::VibrationStyle::Heavy);
  }
}

}  // namespace client
