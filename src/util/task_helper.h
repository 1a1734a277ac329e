#pragma once

#include <algorithm>
#include <functional>

#include "client.h"
#include "engine/core/loop.h"
#include "operation_result.h"
#include "request_result.h"

namespace client {

// Delays that never throw. A cancelled delay writes a log message and returns false.

Task<bool> SafeDelay(double seconds, CancellationToken token = {});
Task<bool> SafeDelayFrame(int frames, CancellationToken token = {});
Task<bool> RandomSafeDelay(float minSeconds, float maxSeconds, CancellationToken token = {});

/// Like SafeDelay, but measures game time, which can run faster or slower than real time.
Task<bool> SafeDelayLight(double seconds, CancellationToken token = {});

/// Returns true if a request has succeeded. `result` is a RequestResult, an OperationResult, or anything that converts
/// to bool, such as a std::optional.
template <class Result>
bool HasSucceeded(const Result& result) {
  if constexpr (std::derived_from<Result, RequestResult>) {
    return result.Success();
  } else if constexpr (std::derived_from<Result, OperationResult>) {
    return result.Success;
  } else {
    return static_cast<bool>(result);
  }
}

/// Repeats a request for which the player is waiting until it succeeds, and returns its result. Stops if `token` is
/// cancelled or `owner` is disposed. Can tell the player about the first failure. If a service keeps the data up to
/// date in the background, use a Refresher instead.
template <class Request, class Result = decltype(std::declval<Request&>()().Result())>
Task<Result> RetryUntilSuccess(const Object& owner, Request request, CancellationToken token = {},
                               std::type_identity_t<std::function<void(const Result&)>> onFirstFailure = {}) {
  // The task does not use `owner`, but ends when the first Object among its parameters is disposed.
  auto retry = [](const Object& /*owner*/, Request request, CancellationToken token,
                  std::function<void(const Result&)> onFirstFailure) -> Task<Result> {
    constexpr double MaxRetrySeconds = 2;
    for (double retrySeconds = 0.5;; retrySeconds = std::min(2 * retrySeconds, MaxRetrySeconds)) {
      Result result = co_await request().WithCancellation(token);
      if (HasSucceeded(result)) {
        co_return result;
      }
      if (onFirstFailure) {
        std::exchange(onFirstFailure, nullptr)(result);
      }
      co_await Delay(retrySeconds, token);
    }
  };
  // The token is also needed here, so that the caller gets no result that arrived just before the cancellation.
  return retry(owner, std::move(request), token, std::move(onFirstFailure)).WithCancellation(token);
}

}  // namespace client
