#pragma once

#include "client.h"
#include "engine/core/scope.h"
#include "util/atomic_bool.h"

namespace client {

class RestService;
class TimeService;

/// Asks the server for its time.
class TimeServerMethods : public Service {
 public:
  /// In seconds since 1970. None if there is no answer.
  Task<std::optional<std::int64_t>> GetServerTimeAsync(CancellationToken token = {});

  /// Asks once an hour, and after a failure again with the next call, which then does not wait for the answer.
  Task<> SyncServerTimeIfNeeded(CancellationToken token = {});

 private:
  Task<> SyncServerTime(CancellationToken token);

  Inject<RestService> _rest;
  Inject<TimeService> _time;
  AtomicBool _isAsking;
  bool _hasFailed = false;
};

}  // namespace client
