#include "numeric_text_animation.h"

#include "util/text_helper.h"

namespace client {

void NumericTextAnimation::SetValue(std::int64_t value, std::function<void()> onAnimationEnd, bool animate) {
  bool isFirstValue = !_hasValue;
  _hasValue = true;
  bool isAnimationSkipped = !animate || (isFirstValue && _skipsFirstAnimation);
  if (isAnimationSkipped) {
    _motion.Kill();
    Show(value);
    return;
  }
  _motion.Complete();
  float seconds = AnimationSecondsFor(value);
  _motion = Play(
      AnimateInteger(_displayedValue, value, seconds, [this](std::int64_t number) { Show(number); }, Ease::InOutCirc));
  AddPulses(seconds);
  _motion.Then([onAnimationEnd = std::move(onAnimationEnd)] {
    if (onAnimationEnd) {
      onAnimationEnd();
    }
  });
}

/// Makes the label pulse while its number is changing.
void NumericTextAnimation::AddPulses(float seconds) {
  constexpr float PulsingFraction = 0.9f;  // of the time that the number takes to count
  GetNode().SetScale(1);
  if (_pulseStrength <= 0) {
    return;
  }
  int pulseCount = static_cast<int>(std::ceil(PulsingFraction * seconds / _pulseSeconds));
  for (int i = 0; i < pulseCount; ++i) {
    _motion.At(static_cast<float>(i) * _pulseSeconds, Punch(GetNode(), _pulseStrength, _pulseSeconds));
  }
}

/// The more the number grows in percent, the longer it counts. If it shrinks, or grows from 0, it takes the minimum
/// time.
float NumericTextAnimation::AnimationSecondsFor(std::int64_t value) const {
  auto [minSeconds, maxSeconds] = *_minMaxSeconds;
  if (_displayedValue < 1 || value - _displayedValue < _minDifference) {
    return minSeconds;
  }
  float percent = (static_cast<float>(value) / static_cast<float>(_displayedValue) - 1) * 100;
  return std::clamp(percent * _secondsPerPercent, minSeconds, maxSeconds);
}

void NumericTextAnimation::Show(std::int64_t value) {
  _displayedValue = value;
  std::string number = _isMoney ? ToShortMoneyString(static_cast<float>(value)) : std::to_string(value);
  SetText(FillPlaceholders(*_format, {{"0", number}}));
}

}  // namespace client
