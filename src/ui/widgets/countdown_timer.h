#pragma once

#include <functional>

#include "client.h"
#include "engine/scene/graphics.h"

namespace client {

class TimeService;

enum class TimerType { ServerTime = 0, DeviceTime = 1 };

/// Formats a duration. In the format, {0} stands for hours, {1} for minutes, {2} for seconds and {3} for days. If the
/// format omits a unit, its value is added to the next smaller unit: 1 day becomes 24 hours.
std::string FormatDuration(std::int64_t seconds, std::string_view format = "{0:02}:{1:02}:{2:02}");

/// A label that counts down to a point in time. An optional box "circle" in it shows the remaining time as a circle.
///
///   <CountdownTimer id="timer" format="{3}d {0:02}:{1:02}"/>      see FormatDuration
class CountdownTimer : public Text {
 public:
  using Callback = std::function<void()>;

  // These methods start a new countdown. If another one is still running, it stops without calling its callback.
  // Cancelling the token also stops the countdown without calling the callback.
  void RunUntilTimestampSeconds(std::int64_t timestampSeconds, Callback callback = {},
                                TimerType type = TimerType::ServerTime, CancellationToken token = {});
  void RunUntilTimestampMilliseconds(std::int64_t timestampMs, Callback callback = {},
                                     TimerType type = TimerType::ServerTime, CancellationToken token = {});
  void RunForSeconds(std::int64_t seconds, Callback callback = {}, TimerType type = TimerType::DeviceTime,
                     CancellationToken token = {});
  void Cancel() { _targetMs.reset(); }

  /// Replaces the format from the template.
  void SetFormat(std::string format) { _format = std::move(format); }

  void OnUpdate() override;

 private:
  std::int64_t GetCurrentTime(TimerType type) const;

  Inject<TimeService> _time;
  OptionalChild<Box> _circle{"circle"};
  Setting<std::string> _format{"format", "{0:02}:{1:02}:{2:02}"};
  Setting<bool> _fillsUp{"fills"};  // whether the circle fills up instead of emptying
  std::int64_t _startMs = 0;
  std::optional<std::int64_t> _targetMs;  // empty if the timer is not running
  Callback _callback;
  TimerType _type = TimerType::ServerTime;
  CancellationToken _token;
};

}  // namespace client
