#pragma once

#include "client.h"
#include "engine/core/scope.h"
#include "util/atomic_bool.h"

namespace client {

class RestService;
class TimeService;

/// Requests the time from the server.
class TimeServerMethods : public Service {
 public:
  /// Returns seconds since 1970, or std::nullopt if the request fails.
  Task<std::optional<std::int64_t>> GetServerTimeAsync(CancellationToken token = {});

  /// Requests the server time again if the last known value is outdated. After a failure or a slow response, further
  /// calls retry in the background and return immediately.
  Task<> SyncServerTimeIfNeeded(CancellationToken token = {});

 private:
  Task<> SyncServerTime(CancellationToken token);

  Inject<RestService> _rest;
  Inject<TimeService> _time;
  AtomicBool _isSyncing;
  bool _hasServerTime = false;
  bool _shouldRetry = false;  // the last response is missing, or was so slow that its time is inaccurate
};

}  // namespace client
