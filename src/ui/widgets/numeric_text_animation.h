#pragma once

#include <functional>

#include "client.h"
#include "engine/scene/graphics.h"
#include "engine/scene/motion.h"

namespace client {

/// A label that counts up or down to a new number, and pulses while it is counting.
class NumericTextAnimation : public Text {
 public:
  /// Counts to `value`, then calls `onAnimationEnd`. If `animate` is false, shows the value immediately and does not
  /// call `onAnimationEnd`. With the setting `skipsFirstAnimation`, this also applies to the first value.
  void SetValue(std::int64_t value, std::function<void()> onAnimationEnd = {}, bool animate = true);
  std::int64_t GetValue() const { return _displayedValue; }

 private:
  float AnimationSecondsFor(std::int64_t value) const;
  void AddPulses(float seconds);
  void Show(std::int64_t value);

  Setting<std::string> _format{"format", "{0}"};
  Setting<bool> _skipsFirstAnimation{"skipsFirstAnimation", true};
  Setting<bool> _isMoney{"money"};
  Setting<Point> _minMaxSeconds{"minMaxSeconds", Point{0.5f, 1}};
  Setting<int> _minDifference{"minDifference", 100};  // smaller changes take the minimum time
  Setting<float> _secondsPerPercent{"secondsPerPercent", 0.05f};
  Setting<float> _pulseStrength{"pulse", 0.15f};
  Setting<float> _pulseSeconds{"pulseSeconds", 0.15f};
  std::int64_t _displayedValue = 0;
  bool _hasValue = false;
  Motion _motion;
};

}  // namespace client
