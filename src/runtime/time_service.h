#pragma once

#include <cstdint>
#include <optional>

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Provides the server's time, based on the last response and the time that has passed since. Changing the device's
/// clock therefore has no effect. Until the server has responded, uses the device's clock.
class TimeService : public Service {
 public:
  /// Time since boot, including sleep. Use it to measure durations, because the user cannot change it.
  virtual std::int64_t UptimeMs() const;

  // Unix time.
  virtual std::int64_t DeviceTimestampMs() const;
  std::int64_t ServerTimestampMs() const;
  std::int64_t DeviceTimestampSeconds() const { return DeviceTimestampMs() / 1000; }
  std::int64_t ServerTimestampSeconds() const { return ServerTimestampMs() / 1000; }

  /// Must be called immediately when a response with the server's time arrives.
  void SetServerTimestamp(std::int64_t seconds);

  /// Returns true if the server's time is unknown or was received over an hour ago, or if the device's clock and its
  /// uptime have drifted apart since then.
  bool IsNeededToSyncServerTime() const;

 private:
  struct ServerTimeSample {
    std::int64_t serverMs;
    std::int64_t deviceMs;
    std::int64_t uptimeMs;
  };

  std::optional<ServerTimeSample> _lastSample;
};

}  // namespace client
