#pragma once

#include <functional>

#include "client.h"
#include "engine/scene/graphics.h"

namespace client {

class TimeService;

enum class TimerType { ServerTime = 0, DeviceTime = 1 };

/// Hours, minutes, seconds and days in the places {0} to {3}. The largest of them that the format has takes in what
/// lies above it, so that no day gets lost.
std::string WriteTime(std::int64_t seconds, std::string_view format = "{0:02}:{1:02}:{2:02}");

/// Counts down to a moment. A box "circle" inside shows how much is left.
///
///   <CountdownTimer id="timer" format="{3}d {0:02}:{1:02}"/>      see WriteTime
class CountdownTimer : public Text {
 public:
  using Callback = std::function<void()>;

  // A new run takes the place of the last one, whose callback is then never called. The token stops it quietly.
  void RunUntilTimestampSeconds(std::int64_t target, Callback callback = {}, TimerType type = TimerType::ServerTime,
                                CancellationToken token = {});
  void RunUntilTimestampMilliseconds(std::int64_t target, Callback callback = {},
                                     TimerType type = TimerType::ServerTime, CancellationToken token = {});
  void RunForSeconds(std::int64_t seconds, Callback callback = {}, TimerType type = TimerType::DeviceTime,
                     CancellationToken token = {});
  void Cancel() { _target.reset(); }

  /// In place of that of the template.
  void SetFormat(std::string format) { _format = std::move(format); }

  void OnUpdate() override;

 private:
  std::int64_t GetCurrentTime(TimerType type) const;

  Inject<TimeService> _time;
  OptionalChild<Box> _circle{"circle"};
  Setting<std::string> _format{"format", "{0:02}:{1:02}:{2:02}"};
  Setting<bool> _fills{"fills"};  // the circle, which empties else
  std::int64_t _start = 0;
  std::optional<std::int64_t> _target;  // while it runs
  Callback _callback;
  TimerType _type = TimerType::ServerTime;
  CancellationToken _token;
};

}  // namespace client
