#include "test_ad.h"

#include <cmath>

#include "engine/scene/stage.h"

namespace client {

void TestAd::OnUpdate() {
  _seconds -= GetStage().Seconds();
  _progress->Set(1 - std::max(_seconds, 0.0f) / _length);
  int shown = std::max(static_cast<int>(std::ceil(_seconds)), 0);
  if (std::exchange(_shownSeconds, shown) == shown) {
    return;
  }
  if (IsOver()) {
    _left->SetText("ui.ad.text.reward_earned");
    SetEnabled(false);  // nothing changes from now on
  } else {
    _left->SetText("ui.ad.text.reward_in", {shown});
  }
}

void TestAd::Close() {
  Closed.Raise(IsOver());
  Destroy();
}

}  // namespace client
