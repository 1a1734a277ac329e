#pragma once

#include <atomic>

#include "client.h"
#include "engine/core/event.h"

namespace client {

/// Reports when the application gains or loses focus, is paused or resumed, or quits. Keeps its state when the client
/// is reset.
class ComponentLifecycleService {
 public:
  Event<bool> AppFocus;
  Event<bool> AppPaused;
  Event<> AppQuit;

  /// Can be called from any thread.
  bool IsApplicationFocused() const { return _isFocused; }

  void SetFocused(bool isFocused) {
    bool wasFocused = _isFocused.exchange(isFocused);
    if (isFocused != wasFocused) {
      AppFocus.Raise(isFocused);
    }
  }

  /// Ignores repeated values, because a window is also reported as restored when it is no longer maximized.
  void SetPaused(bool isPaused) {
    if (isPaused != _isPaused) {
      _isPaused = isPaused;
      AppPaused.Raise(isPaused);
    }
  }

 private:
  std::atomic<bool> _isFocused = true;
  bool _isPaused = false;
};

}  // namespace client
