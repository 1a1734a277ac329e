#include "refresher.h"

#include <algorithm>

#include "engine/core/random.h"

namespace client {

Task<> Refresher::Refresh() {
  constexpr double FirstRetrySeconds = 1;
  _retrySeconds = FirstRetrySeconds;  // because the player may be waiting
  if (!IsLoading()) {
    _retryCancellation.CancelPending();
    _loading = TryLoad();
  }
  return *_loading;
}

Task<> Refresher::TryLoad() {
  _hasFailed = !co_await _load();
  if (_hasFailed) {
    Start(RetryAfterDelay());
  }
}

/// The delay doubles with each failure, so that an outage does not get worse. It is partly random, because many clients
/// may have failed at the same time.
Task<> Refresher::RetryAfterDelay() {
  constexpr double MaxRetrySeconds = 12;
  double seconds = _retrySeconds * Random().Number(1, 1.5F);
  _retrySeconds = std::min(2 * _retrySeconds, MaxRetrySeconds);
  co_await Delay(seconds, _retryCancellation.Token());
  _loading = TryLoad();
}

Task<> Refresher::RefreshAfterRandomDelay() {
  constexpr float MinSeconds = 1;
  constexpr float MaxSeconds = 4;
  if (_isRefreshScheduled.Claim()) {
    co_await RandomSafeDelay(MinSeconds, MaxSeconds);
    _isRefreshScheduled.Release();  // before the request, which may miss later changes
    co_await Refresh();
  }
}

}  // namespace client
