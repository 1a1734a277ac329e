#pragma once

#include <set>

#include "engine/ui/controls.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// Covers the game for some seconds. Who closes it before they are over gets no reward.
class TestAd : public Component {
 public:
  TestAd();

  Event<bool> Closed;  // with true if it was seen to its end

  void OnUpdate() override;

 private:
  bool IsOver() const { return _seconds <= 0; }

  Child<Slider> _progress{"progress"};
  Child<LocalizedText> _left{"left"};
  Child<Button> _close{"close"};
  const float _length = Setting<float>("seconds", 5);
  float _seconds = _length;  // that are left
  int _shownSeconds = 0;
};

}  // namespace client
