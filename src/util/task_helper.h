#pragma once

#include "client.h"
#include "engine/core/loop.h"

namespace client {

// Waits that do not fail. They tell whether they have gone on to the end; being cancelled leaves a line in the log.

Task<bool> SafeDelay(double seconds, CancellationToken token = {});
Task<bool> SafeDelayLight(double seconds, CancellationToken token = {});  // of the game's time
Task<bool> SafeDelayFrame(int frames, CancellationToken token = {});
Task<bool> RandomSafeDelay(float leastSeconds, float mostSeconds, CancellationToken token = {});

}  // namespace client
