#pragma once

#include <cstdint>
#include <optional>

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Knows the time of the server by what its clock differs from that of the device. Before anybody has asked the server
/// they are the same.
class TimeService : public Service {
 public:
  std::int64_t ClientServerMsDiff() const { return _clientServerDiff; }

  // Since 1970.
  virtual std::int64_t DeviceTimestampMs() const;
  std::int64_t ServerTimestampMs() const { return DeviceTimestampMs() + _clientServerDiff; }
  std::int64_t DeviceTimestampSeconds() const { return DeviceTimestampMs() / 1000; }
  std::int64_t ServerTimestampSeconds() const { return ServerTimestampMs() / 1000; }

  /// Takes the time that the server has told just now, in seconds, if it has.
  void SetServerTimestamp(std::optional<std::int64_t> seconds);

  /// Whether it is time to ask the server again, as it is once an hour.
  bool IsNeededToSyncServerTime() const;

 private:
  std::optional<std::int64_t> _serverTimeSyncTime;
  std::int64_t _clientServerDiff = 0;
};

}  // namespace client
