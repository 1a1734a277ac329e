#pragma once

#include "engine/ui/controls.h"
#include "iad_network.h"
#include "ui/framework/view_base.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// A fake full-screen ad that takes a few seconds. Closing it early earns no reward.
class TestAd : public ViewBase {
 public:
  TestAd() : ViewBase(ScreenLayer::Overlay, 0) {}

  void Initialize(AdFormat format) { _reward->SetActive(format == AdFormat::Rewarded); }

  Event<bool> Closed;  // true if the ad was watched to the end

  void OnUpdate() override;
  void Close() override;

 private:
  bool IsOver() const { return _secondsLeft <= 0; }

  Child<Node> _reward{"reward"};
  Child<Slider> _progress{"progress"};
  Child<LocalizedText> _remainingText{"secondsLeft"};
  const float _durationSeconds = Setting<float>("seconds", 5);
  float _secondsLeft = _durationSeconds;
  int _shownSeconds = 0;
};

}  // namespace client
