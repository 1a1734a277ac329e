#include "time_service.h"

#include <chrono>
#include <cmath>
#include <ctime>

#include "engine/core/log.h"

namespace client {

std::int64_t TimeService::UptimeMs() const {
  timespec time{};
  clock_gettime(CLOCK_BOOTTIME, &time);
  return time.tv_sec * 1000LL + time.tv_nsec / 1'000'000;
}

std::int64_t TimeService::DeviceTimestampMs() const {
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

std::int64_t TimeService::ServerTimestampMs() const {
  return _last ? _last->serverMs + UptimeMs() - _last->uptimeMs : DeviceTimestampMs();
}

void TimeService::SetServerTimestamp(std::int64_t seconds) {
  _last = {.serverMs = seconds * 1000, .deviceMs = DeviceTimestampMs(), .uptimeMs = UptimeMs()};
  LogInfo("Client-server time diff: {0}", _last->serverMs - _last->deviceMs);
}

/// The clocks disagree when one has been set, or when the whole device has stood still, as virtual ones can.
bool TimeService::IsNeededToSyncServerTime() const {
  constexpr std::int64_t Longest = 3'600'000;
  constexpr std::int64_t Drift = 5'000;
  if (!_last) {
    return true;
  }
  std::int64_t passed = UptimeMs() - _last->uptimeMs;
  return passed >= Longest || std::abs(DeviceTimestampMs() - _last->deviceMs - passed) >= Drift;
}

}  // namespace client
