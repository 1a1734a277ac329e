#pragma once

#include <functional>

#include "client.h"
#include "engine/core/loop.h"
#include "request_result.h"

namespace client {

// Delays that never throw. A cancelled delay writes a log message and returns false.

Task<bool> SafeDelay(double seconds, CancellationToken token = {});
Task<bool> SafeDelayFrame(int frames, CancellationToken token = {});
Task<bool> RandomSafeDelay(float minSeconds, float maxSeconds, CancellationToken token = {});

/// Like SafeDelay, but measures game time, which can run faster or slower than real time.
Task<bool> SafeDelayLight(double seconds, CancellationToken token = {});

/// Waits for a few seconds, chosen at random so that not all clients send requests at once after an outage.
Task<bool> RandomDelayAfterOutage(CancellationToken token = {});

/// Repeats a request until it succeeds, `token` is cancelled or `owner` is disposed. The owner is not used otherwise:
/// as the first object among the parameters, it owns this coroutine.
template <class Item, std::derived_from<Object> Owner>
Task<RequestResultOf<Item>> RetryUntilSuccess(const Owner& /*owner*/, double retryDelaySeconds, CancellationToken token,
                                              std::function<Task<RequestResultOf<Item>>()> send) {
  while (!token.IsCancelled()) {
    RequestResultOf<Item> response = co_await send();
    if (response.Success()) {
      co_return response;
    }
    co_await SafeDelay(retryDelaySeconds, token);
  }
  co_return RequestResult::CreateCancelled();
}

}  // namespace client
