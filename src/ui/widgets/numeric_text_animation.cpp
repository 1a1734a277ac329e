#include "numeric_text_animation.h"

#include "util/text_helper.h"

namespace client {

void NumericTextAnimation::SetValue(std::int64_t value, std::function<void()> onComplete, bool animate) {
  bool isFirst = !std::exchange(_hasValue, true);
  if (!animate || (isFirst && _skipsFirstTime)) {
    _motion.Kill();
    Show(value);
    return;
  }
  _motion.Complete();
  float seconds = LengthFor(value);
  _motion = Play(CountWhole(_current, value, seconds, [this](std::int64_t number) { Show(number); }, Ease::InOutCirc));
  GetNode().SetScale(1);
  int beats = static_cast<int>(std::ceil(0.9f * seconds / _beatSeconds));
  for (int i = 0; _beat > 0 && i < beats; ++i) {
    _motion.At(static_cast<float>(i) * _beatSeconds, Punch(GetNode(), _beat, _beatSeconds));
  }
  _motion.Then([onComplete = std::move(onComplete)] {
    if (onComplete) {
      onComplete();
    }
  });
}

float NumericTextAnimation::LengthFor(std::int64_t value) const {
  auto [least, most] = *_minMaxSeconds;
  if (_current < 1 || value - _current < _leastDifference) {
    return least;
  }
  float percent = (static_cast<float>(value) / static_cast<float>(_current) - 1) * 100;
  return std::clamp(percent * _secondsPerPercent, least, most);
}

void NumericTextAnimation::Show(std::int64_t value) {
  _current = value;
  std::string number = _isMoney ? ToShortMoneyString(static_cast<float>(value)) : std::to_string(value);
  SetText(FillNamed(*_format, {{"0", number}}));
}

}  // namespace client
