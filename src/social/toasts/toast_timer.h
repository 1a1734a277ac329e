#pragma once

#include "client.h"
#include "engine/scene/graphics.h"
#include "engine/scene/motion.h"

namespace client {

/// The timer that limits how long a toast is shown. Must be attached to a Box, which becomes its progress bar.
class ToastTimer : public Attachment {
 public:
  Event<> Elapsed;

  /// Starts the timer, or resumes it after Stop().
  void Run();
  void Stop() { _countdown.Kill(); }

  /// Resets the elapsed time. Does not start a stopped timer.
  void ResetElapsedTime();

 private:
  Setting<float> _durationSeconds{"seconds", 5};  // 0 for no limit
  float _elapsedSeconds = 0;
  Motion _countdown;
};

}  // namespace client
