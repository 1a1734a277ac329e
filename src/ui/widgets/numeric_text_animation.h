#pragma once

#include <functional>

#include "client.h"
#include "engine/scene/graphics.h"
#include "engine/scene/motion.h"

namespace client {

/// A number that counts to its next value, and beats meanwhile.
class NumericTextAnimation : public Text {
 public:
  /// `onComplete` is called when it has counted. What has no way to go, as the first value, is just shown.
  void SetValue(std::int64_t value, std::function<void()> onComplete = {}, bool animate = true);
  std::int64_t GetValue() const { return _current; }

 private:
  float LengthFor(std::int64_t value) const;
  void Show(std::int64_t value);

  Setting<std::string> _format{"format", "{0}"};
  Setting<bool> _skipsFirstTime{"skipsFirstTime", true};
  Setting<bool> _isMoney{"money"};
  Setting<Point> _minMaxSeconds{"minMaxSeconds", Point{0.5f, 1}};
  Setting<int> _leastDifference{"leastDifference", 100};  // from which on it may take longer
  Setting<float> _secondsPerPercent{"secondsPerPercent", 0.05f};
  Setting<float> _beat{"beat", 0.15f};
  Setting<float> _beatSeconds{"beatSeconds", 0.15f};
  std::int64_t _current = 0;
  bool _hasValue = false;
  Motion _motion;
};

}  // namespace client
