#include "refresher.h"

#include <algorithm>

namespace client {

Task<> Refresher::Refresh() {
  constexpr double FirstRetrySeconds = 1;
  bool isLoading = _loading && !_loading->IsDone();
  if (!isLoading) {
    _retry.Restart();  // this request replaces the next retry
    _loading = LoadOrRetryAfter(FirstRetrySeconds);
  }
  return *_loading;
}

Task<> Refresher::LoadOrRetryAfter(double seconds) {
  _hasFailed = !co_await _load();
  if (_hasFailed) {
    Start(RetryAfter(seconds));
  }
}

/// The delay doubles with each failure, so that an outage does not get worse. Refresh() starts again with a short one,
/// because the player may be waiting.
Task<> Refresher::RetryAfter(double seconds) {
  constexpr double MaxRetrySeconds = 15;
  co_await Delay(seconds, _retry.Token());
  _loading = LoadOrRetryAfter(std::min(2 * seconds, MaxRetrySeconds));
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
