/*
 * Runs the countdown of the fake ad frame by frame and tells listeners, once it is closed, whether
 * the time was up.
 */
#include "test_ad.h"

#include <cmath>

#include "engine/scene/stage.h"

namespace client {

void TestAd::OnUpdate() {
  _secondsLeft -= GetStage().FrameSeconds();
  _progress->Set(1 - std::max(_secondsLeft, 0.0f) / _durationSeconds);
  // Rounds up, so 4.2 seconds show as 5.
  int wholeSecondsLeft = std::max(static_cast<int>(std::ceil(_secondsLeft)), 0);
  if (wholeSecondsLeft == _shownSeconds) {
    return;
  }
  _shownSeconds = wholeSecondsLeft;
  if (IsOver()) {
    _remainingText->SetText("ui.ad.text.reward_earned");
    SetEnabled(false);  // stops the updates, which are no longer needed
  } else {
    _remainingText->SetText("ui.ad.text.reward_in", {wholeSecondsLeft});
  }
}

void TestAd::Close() {
  Closed.Raise(IsOver());
  Destroy();
}

}  // namespace client
