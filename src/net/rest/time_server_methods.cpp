#include "time_server_methods.h"

#include "data/technical_works.h"
#include "rest_service.h"
#include "runtime/time_service.h"

namespace client {

Task<std::optional<std::int64_t>> TimeServerMethods::GetServerTimeAsync(CancellationToken token) {
  auto time = co_await _rest->Get<std::optional<data::ServerTimeResponse>>("/time/currentTime", token);
  co_return time.Item ? std::optional(time.Item->Timestamp) : std::nullopt;
}

Task<> TimeServerMethods::SyncServerTimeIfNeeded(CancellationToken token) {
  if (_shouldRetry) {
    Start(SyncServerTime(token));  // not awaited, or each call would wait for a time that does not come
  } else if (_time->IsNeededToSyncServerTime()) {
    co_await SyncServerTime(token);
  }
}

Task<> TimeServerMethods::SyncServerTime(CancellationToken token) {
  AtomicBool::Guard guard(_isSyncing);
  if (guard) {
    constexpr std::int64_t MaxLatencyMs = 1000;  // harmless, because turns end a second after their timer
    std::int64_t startMs = _time->UptimeMs();
    std::optional<std::int64_t> timestamp = co_await GetServerTimeAsync(token);
    bool isAccurate = timestamp && _time->UptimeMs() - startMs <= MaxLatencyMs;
    _shouldRetry = !isAccurate;
    if (isAccurate || (timestamp && !_hasServerTime)) {  // an inaccurate time is better than none
      _time->SetServerTimestamp(*timestamp);
      _hasServerTime = true;
    }
  }
}

}  // namespace client
