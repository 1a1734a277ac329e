#pragma once

#include <atomic>
#include <limits>

#include "client.h"
#include "engine/core/loop.h"

namespace client {

/// Enforces a minimum interval between two runs of an action. Thread-safe.
class RateLimiter {
 public:
  explicit RateLimiter(double seconds) : _intervalSeconds(seconds) {}

  bool CanPerformAction() const { return Now() - _intervalSeconds >= _lastActionTime; }

  /// Returns true if the action may run now. If so, starts the next interval.
  bool TryCapturePerformAction() {
    double lastActionTime = _lastActionTime;
    bool isIntervalOver = Now() - _intervalSeconds >= lastActionTime;
    return isIntervalOver && _lastActionTime.compare_exchange_strong(lastActionTime, Now());
  }

  /// Starts a new interval even if the current one is not over. Use this when the action runs regardless of the limit.
  void ForceCapturePerformAction() { _lastActionTime = Now(); }

  void Reset() { _lastActionTime = Never; }

 private:
  static constexpr double Never = -std::numeric_limits<double>::infinity();

  static double Now() { return Loop::Current().RealTime.Now(); }

  double _intervalSeconds;
  std::atomic<double> _lastActionTime = Never;
};

}  // namespace client
