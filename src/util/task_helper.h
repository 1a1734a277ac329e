#pragma once

#include <functional>

#include "client.h"
#include "engine/core/loop.h"
#include "request_result.h"

namespace client {

// Waits that do not fail. They tell whether they have gone on to the end; being cancelled leaves a line in the log.

Task<bool> SafeDelay(double seconds, CancellationToken token = {});
Task<bool> SafeDelayFrame(int frames, CancellationToken token = {});
Task<bool> RandomSafeDelay(float leastSeconds, float mostSeconds, CancellationToken token = {});

/// Waits in the time of the game, which can run faster or slower than that of the clock.
Task<bool> SafeDelayLight(double seconds, CancellationToken token = {});

/// Some seconds, another time for each client: after a break all of them come back at once, and would ask at once.
Task<bool> DelayAfterReconnect(CancellationToken token = {});

/// Asks the server again, after each failure, until there is an answer. Only the token ends that early.
template <class Item, std::derived_from<Object> Owner>
Task<RequestResultOf<Item>> AskUntilSuccess(const Owner& /*owner*/, double secondsBetween, CancellationToken token,
                                            std::function<Task<RequestResultOf<Item>>()> ask) {
  while (!token.IsCancelled()) {
    RequestResultOf<Item> answer = co_await ask();
    if (answer.Success()) {
      co_return answer;
    }
    co_await SafeDelay(secondsBetween, token);
  }
  co_return RequestResult::CreateCancelled();
}

}  // namespace client
