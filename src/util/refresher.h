#pragma once

#include <functional>

#include "atomic_bool.h"
#include "cancellation_scope.h"
#include "task_helper.h"

namespace client {

/// Keeps data from the server up to date. Sends only one request at a time, and repeats it until it succeeds.
///
///   TrophyService::TrophyService()
///       : _trophies([this] { return _server->GetTrophies(); }, [this](auto response) { Store(response.Item); }) {
///     _trophies.RefreshOn(_events->LobbyOpened, _social->ResyncNeeded);
///   }
class Refresher : public Object {
 public:
  /// `request` returns a task whose result is of any type that HasSucceeded accepts. `apply` gets the successful ones.
  template <class Request, class Apply>
  Refresher(Request request, Apply apply) : _load([=, this] { return Load(request(), apply); }) {}

  /// `load` returns false if it has failed.
  explicit Refresher(std::function<Task<bool>()> load) : _load(std::move(load)) {}

  /// Requests the data now, unless a request is already running: RestService repeats that one if the data has changed.
  /// Completes when the server has responded. If the request has failed, the retries continue in the background.
  Task<> Refresh();

  /// Refreshes after a few seconds, chosen at random. Use this for events that reach all clients at the same time.
  Task<> RefreshAfterRandomDelay();

  bool IsLoading() const { return _loading && !_loading->IsDone(); }

  /// True if the last request has failed. The known data may then be outdated, and will be requested again.
  bool HasFailed() const { return _hasFailed; }

  /// Refreshes whenever one of these events is raised.
  template <class... Events>
  void RefreshOn(Events&... events) {
    (events.Add(this, &Refresher::Refresh), ...);
  }

  /// Calls RefreshAfterRandomDelay whenever one of these events is raised.
  template <class... Events>
  void RefreshAfterRandomDelayOn(Events&... events) {
    (events.Add(this, &Refresher::RefreshAfterRandomDelay), ...);
  }

 private:
  template <class Result, class Apply>
  Task<bool> Load(Task<Result> request, Apply apply) {
    Result result = co_await std::move(request);
    bool hasSucceeded = HasSucceeded(result);
    if (hasSucceeded) {
      apply(std::move(result));
    }
    co_return hasSucceeded;
  }
  Task<> TryLoad();
  Task<> RetryAfterDelay();

  const std::function<Task<bool>()> _load;
  std::optional<Task<>> _loading;
  CancellationScope _retryCancellation;
  double _retrySeconds = 0;  // delay after the next failure
  bool _hasFailed = false;
  AtomicBool _isRefreshScheduled;
};

}  // namespace client
