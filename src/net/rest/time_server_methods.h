#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

class RestService;
class TimeService;

/// Asks the server for its time.
class TimeServerMethods : public Service {
 public:
  /// In seconds since 1970. None if there is no answer.
  Task<std::optional<std::int64_t>> GetServerTimeAsync(CancellationToken token = {});

  /// Asks once an hour, and after a failure again with the next call.
  Task<> SyncServerTimeIfNeeded(CancellationToken token = {});

 private:
  Inject<RestService> _rest;
  Inject<TimeService> _time;
};

}  // namespace client
