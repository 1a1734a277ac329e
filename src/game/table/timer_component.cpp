#include "timer_component.h"

#include "engine/scene/stage.h"
#include "runtime/time_service.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "turn_warnings.h"

namespace client {

void TimerComponent::SetState(const std::optional<data::TimerDataResponse>& timer, bool isSelfPlayerTimer,
                              bool isWaitingForOthers) {
  _timer = timer.value_or(data::TimerDataResponse());
  _isSelfPlayerTimer = isSelfPlayerTimer;
  _isWaitingForOthers = isWaitingForOthers;
  _hasVibrated = false;  // so that each room update near the end of the turn reminds the player again
  if (timer) {
    OnUpdate();  // first, so that the old state is never visible
  }
  SetActive(timer.has_value());
}

void TimerComponent::OnUpdate() {
  Stage::HalfRateRedrawScope halfRateRedraw(GetStage());  // the ring barely changes from frame to frame
  constexpr double SecondsBeforeBlinking = 5;
  constexpr double FinishedProgress = 0.99;
  double elapsedSeconds = static_cast<double>(_timeService->ServerTimestampMs() - _timer.StartTime * 1000) / 1000;
  auto durationSeconds = static_cast<double>(_timer.Duration());
  double progress = durationSeconds > 0 ? std::clamp(elapsedSeconds / durationSeconds, 0.0, 1.0) : 1;
  bool isRunning = progress < FinishedProgress;
  _particleEffect->SetActive(isRunning);
  _animator->Set("Blink", _isWaitingForOthers && elapsedSeconds >= SecondsBeforeBlinking);
  if (isRunning) {
    _animator->Set("Cooldown", static_cast<float>(progress));
    _ring->SetFillAmount(static_cast<float>(1 - progress));
    _ring->SetFill((*_gradient)(static_cast<float>(progress)));
    PlayTimeWarnings(elapsedSeconds, progress);
  }
}

/// Does nothing for opponents' timers, or if the local player is ready and only has to wait for the others.
void TimerComponent::PlayTimeWarnings(double elapsedSeconds, double progress) {
  if (!_isSelfPlayerTimer || _isWaitingForOthers) {
    return;
  }
  int tick = static_cast<int>(elapsedSeconds);
  bool isNewTick = tick != _lastTick;
  _lastTick = tick;
  if (isNewTick && progress > TimerFractionForTimerEndEffect) {
    _sounds->Play(SoundType::ReelTick);
  }
  if (!_hasVibrated && progress > TimerFractionForVibration) {
    constexpr int VibrationMilliseconds = 100;
    _hasVibrated = true;
    _sounds->Vibrate(VibrationMilliseconds, device::VibrationStyle::Heavy);
  }
}

}  // namespace client
