/*
 * Turns delays that throw into tasks that return false. Each kind of delay is created here and
 * passed to AwaitSafely, which does the waiting and logging.
 */
#include "task_helper.h"

#include "engine/core/random.h"

namespace client {

namespace {

Task<bool> AwaitSafely(Task<> delay) {
  try {
    co_await delay;
  } catch (const std::exception& exception) {
    LogInfo("Delay interrupted: {0}", exception.what());
    co_return false;
  }
  co_return true;
}

}  // namespace

Task<bool> SafeDelay(double seconds, CancellationToken token) { return AwaitSafely(Delay(seconds, token)); }

Task<bool> SafeDelayLight(double seconds, CancellationToken token) { return AwaitSafely(DelayScaled(seconds, token)); }

Task<bool> SafeDelayFrame(int frames, CancellationToken token) {
  return AwaitSafely(Loop::Current().FrameClock.Wait(frames, token));
}

// Not a coroutine itself, so the duration is drawn once, at the call.
Task<bool> RandomSafeDelay(float minSeconds, float maxSeconds, CancellationToken token) {
  return SafeDelay(Random().Number(minSeconds, maxSeconds), token);
}

}  // namespace client
