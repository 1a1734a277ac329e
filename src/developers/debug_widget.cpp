#include "debug_widget.h"

namespace client {

void DebugWidget::OnUpdate() {
  double now = Loop::Current().RealTime.Now();
  if (now - _lastUpdate >= _seconds) {
    _lastUpdate = now;
    UpdateStates();
  }
}

}  // namespace client
