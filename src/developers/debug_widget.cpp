/*
 * Throttles OnUpdate so that UpdateStates runs only once the set interval has passed.
 */
#include "debug_widget.h"

namespace client {

void DebugWidget::OnUpdate() {
  double now = Loop::Current().RealTime.Now();
  if (now - _lastUpdateTime >= _updateIntervalSeconds) {
    _lastUpdateTime = now;
    UpdateStates();
  }
}

}  // namespace client
