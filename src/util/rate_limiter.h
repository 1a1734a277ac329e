#pragma once

#include <atomic>
#include <limits>

#include "client.h"
#include "engine/core/loop.h"

namespace client {

/// Keeps the times of an action apart, whoever wants it on whatever thread.
class RateLimiter {
 public:
  explicit RateLimiter(double seconds) : _interval(seconds) {}

  bool CanPerformAction() const { return Now() - _interval >= _last; }

  /// Tells whether the action may happen now. Then the next one has to wait.
  bool TryCapturePerformAction() {
    double last = _last;
    return Now() - _interval >= last && _last.compare_exchange_strong(last, Now());
  }

  /// For an action that happens in any case.
  void ForceCapturePerformAction() { _last = Now(); }

  void Reset() { _last = Never; }

 private:
  static constexpr double Never = -std::numeric_limits<double>::infinity();

  static double Now() { return Loop::Current().RealTime.Now(); }

  double _interval;
  std::atomic<double> _last = Never;
};

}  // namespace client
