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
  if (_time->IsNeededToSyncServerTime()) {
    if (_hasFailed) {
      Start(SyncServerTime(token));  // not awaited, or each call would wait for a time that does not come
    } else {
      co_await SyncServerTime(token);
    }
  }
}

Task<> TimeServerMethods::SyncServerTime(CancellationToken token) {
  AtomicBool::Guard guard(_isSyncing);
  if (guard) {
    std::optional<std::int64_t> timestamp = co_await GetServerTimeAsync(token);
    _hasFailed = !timestamp;
    if (timestamp) {
      _time->SetServerTimestamp(*timestamp);
    }
  }
}

}  // namespace client
