#pragma once

#include "engine/ui/controls.h"
#include "ui/framework/view_base.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// Covers the game for some seconds. Who closes it before they are over gets no reward.
class TestAd : public ViewBase {
 public:
  TestAd() : ViewBase(ScreenLayer::Overlay, 0) {}

  Event<bool> Closed;  // with true if it was seen to its end

  void OnUpdate() override;
  void Close() override;

 private:
  bool IsOver() const { return _seconds <= 0; }

  Child<Slider> _progress{"progress"};
  Child<LocalizedText> _left{"left"};
  const float _length = Setting<float>("seconds", 5);
  float _seconds = _length;  // that are left
  int _shownSeconds = 0;
};

}  // namespace client
