#include "time_service.h"

#include <chrono>
#include <cmath>

#include "engine/core/log.h"
#include "engine/core/system.h"

namespace client {

std::int64_t TimeService::UptimeMs() const { return core::System::Get().Uptime() / std::chrono::milliseconds(1); }

std::int64_t TimeService::DeviceTimestampMs() const {
  return core::System::Get().UnixTime() / std::chrono::milliseconds(1);
}

std::int64_t TimeService::ServerTimestampMs() const {
  if (!_lastSample) {
    return DeviceTimestampMs();
  }
  std::int64_t elapsedMs = UptimeMs() - _lastSample->uptimeMs;
  return _lastSample->serverMs + elapsedMs;
}

void TimeService::SetServerTimestamp(std::int64_t seconds) {
  _lastSample = {.serverMs = seconds * 1000, .deviceMs = DeviceTimestampMs(), .uptimeMs = UptimeMs()};
  LogInfo("Client-server time diff: {0}", _lastSample->serverMs - _lastSample->deviceMs);
}

/// The device's clock and its uptime drift apart if the user sets the clock, or if a virtual machine is suspended. The
/// server's time must then be requested again.
bool TimeService::IsNeededToSyncServerTime() const {
  constexpr std::int64_t MaxSyncAgeMs = 3'600'000;
  constexpr std::int64_t MaxDriftMs = 5'000;
  if (!_lastSample) {
    return true;
  }
  std::int64_t elapsedUptimeMs = UptimeMs() - _lastSample->uptimeMs;
  std::int64_t elapsedDeviceMs = DeviceTimestampMs() - _lastSample->deviceMs;
  std::int64_t driftMs = std::abs(elapsedDeviceMs - elapsedUptimeMs);
  return elapsedUptimeMs >= MaxSyncAgeMs || driftMs >= MaxDriftMs;
}

}  // namespace client
