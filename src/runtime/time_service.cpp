#include "time_service.h"

#include <chrono>

#include "engine/core/log.h"

namespace client {

namespace {

constexpr std::int64_t MaxServerTimeSyncTimeElapsed = 3'600'000;

}  // namespace

std::int64_t TimeService::DeviceTimestampMs() const {
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

void TimeService::SetServerTimestamp(std::optional<std::int64_t> seconds) {
  _serverTimeSyncTime = DeviceTimestampMs();
  if (seconds) {
    _clientServerDiff = *seconds * 1000 - *_serverTimeSyncTime;
    LogInfo("Client-server time diff: {0}", _clientServerDiff);
  }
}

bool TimeService::IsNeededToSyncServerTime() const {
  if (!_serverTimeSyncTime) {
    return true;
  }
  std::int64_t elapsed = DeviceTimestampMs() - *_serverTimeSyncTime;
  return elapsed < 0 || elapsed >= MaxServerTimeSyncTimeElapsed;  // below 0 somebody has set the clock back
}

}  // namespace client
