#pragma once

#include <cstdint>
#include <optional>

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Knows the time of the server: what that has said last, and how long ago that was. So it stays right when somebody
/// sets the clock of the device. Before anybody has asked the server, that clock is all there is.
class TimeService : public Service {
 public:
  /// Since the device was switched on, asleep or awake. Nobody can set it, so it tells how long something takes.
  virtual std::int64_t UptimeMs() const;

  // Since 1970.
  virtual std::int64_t DeviceTimestampMs() const;
  std::int64_t ServerTimestampMs() const;
  std::int64_t DeviceTimestampSeconds() const { return DeviceTimestampMs() / 1000; }
  std::int64_t ServerTimestampSeconds() const { return ServerTimestampMs() / 1000; }

  /// Takes the time that the server has told just now.
  void SetServerTimestamp(std::int64_t seconds);

  /// Whether it is time to ask the server again, as it is once an hour, and when the clocks of the device disagree.
  bool IsNeededToSyncServerTime() const;

 private:
  struct Answer {
    std::int64_t serverMs;
    std::int64_t deviceMs;
    std::int64_t uptimeMs;
  };

  std::optional<Answer> _last;
};

}  // namespace client
