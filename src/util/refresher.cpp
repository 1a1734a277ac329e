#include "refresher.h"

#include <algorithm>
#include <cmath>

namespace client {

Task<> Refresher::Refresh() {
  if (!_loading || _loading->IsDone()) {
    _retry.Restart();  // this request replaces the next retry
    _loading = LoadOrRetry();
  }
  return *_loading;
}

Task<> Refresher::LoadOrRetry() {
  if (co_await _load()) {
    _hasLoaded = true;
    _failureCount = 0;
  } else {
    Start(RetryAfterDelay());
  }
}

/// The delay doubles with each failure, so that an outage does not get worse. Until the data has first arrived, it
/// stays short, because the player may be waiting.
Task<> Refresher::RetryAfterDelay() {
  constexpr double MaxSeconds = 30;
  double seconds = _hasLoaded ? std::min(std::ldexp(1, _failureCount++), MaxSeconds) : RetrySeconds;
  co_await Delay(seconds, _retry.Token());
  co_await Refresh();
}

Task<> Refresher::RefreshSoon() {
  constexpr float MinSeconds = 1;
  constexpr float MaxSeconds = 4;
  AtomicBool::Guard guard(_isRefreshScheduled);
  if (guard) {
    co_await RandomSafeDelay(MinSeconds, MaxSeconds);
    co_await Refresh();
  }
}

}  // namespace client
