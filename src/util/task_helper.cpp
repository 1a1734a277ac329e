#include "task_helper.h"

#include "engine/core/random.h"

namespace client {

namespace {

Task<bool> Safely(Task<> wait) {
  try {
    co_await wait;
  } catch (const std::exception& failure) {
    LogInfo("A wait has ended early: {0}", failure.what());
    co_return false;
  }
  co_return true;
}

}  // namespace

Task<bool> SafeDelay(double seconds, CancellationToken token) { return Safely(Delay(seconds, token)); }

Task<bool> SafeDelayLight(double seconds, CancellationToken token) { return Safely(DelayScaled(seconds, token)); }

Task<bool> SafeDelayFrame(int frames, CancellationToken token) {
  return Safely(Loop::Current().Frames.Wait(frames, token));
}

Task<bool> RandomSafeDelay(float leastSeconds, float mostSeconds, CancellationToken token) {
  return SafeDelay(Random().Number(leastSeconds, mostSeconds), token);
}

Task<bool> DelayAfterReconnect(CancellationToken token) {
  constexpr float LeastSeconds = 1;
  constexpr float MostSeconds = 5;
  return RandomSafeDelay(LeastSeconds, MostSeconds, std::move(token));
}

}  // namespace client
