#pragma once

#include <atomic>

#include "client.h"
#include "engine/core/event.h"

namespace client {

/// Tells when the player turns to the application or away from it. It outlives a reset; the handlers go with their
/// owners.
class ComponentLifecycleService {
 public:
  Event<bool> AppFocus;
  Event<bool> AppPaused;
  Event<> AppQuit;

  /// May be asked on any thread.
  bool IsApplicationFocused() const { return _isFocused; }

  void SetFocused(bool isFocused) {
    if (_isFocused.exchange(isFocused) != isFocused) {
      AppFocus.Raise(isFocused);
    }
  }

  /// A window tells that it is back also when it is no longer maximised.
  void SetPaused(bool isPaused) {
    if (std::exchange(_isPaused, isPaused) != isPaused) {
      AppPaused.Raise(isPaused);
    }
  }

 private:
  std::atomic<bool> _isFocused = true;
  bool _isPaused = false;
};

}  // namespace client
