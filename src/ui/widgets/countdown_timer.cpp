#include "countdown_timer.h"

#include <fmt/format.h>

#include "runtime/time_service.h"

namespace client {

std::string WriteTime(std::int64_t seconds, std::string_view format) {
  constexpr std::int64_t Minute = 60;
  constexpr std::int64_t Hour = 60 * Minute;
  constexpr std::int64_t Day = 24 * Hour;
  auto has = [format](std::string_view place) { return format.find(place) != format.npos; };
  bool hasDays = has("{3");
  bool hasHours = has("{0");
  bool hasMinutes = has("{1");
  std::int64_t hours = hasDays ? seconds % Day : seconds;
  std::int64_t minutes = hasHours ? hours % Hour : hours;
  std::int64_t rest = hasMinutes ? minutes % Minute : minutes;
  return fmt::format(fmt::runtime(format), hours / Hour, minutes / Minute, rest, seconds / Day);
}

void CountdownTimer::RunUntilTimestampSeconds(std::int64_t target, Callback callback, TimerType type,
                                              CancellationToken token) {
  RunUntilTimestampMilliseconds(target * 1000, std::move(callback), type, std::move(token));
}

void CountdownTimer::RunForSeconds(std::int64_t seconds, Callback callback, TimerType type, CancellationToken token) {
  RunUntilTimestampMilliseconds(GetCurrentTime(type) + seconds * 1000, std::move(callback), type, std::move(token));
}

void CountdownTimer::RunUntilTimestampMilliseconds(std::int64_t target, Callback callback, TimerType type,
                                                   CancellationToken token) {
  _start = GetCurrentTime(type);
  _target = target;
  _callback = std::move(callback);
  _type = type;
  _token = std::move(token);
}

std::int64_t CountdownTimer::GetCurrentTime(TimerType type) const {
  return type == TimerType::DeviceTime ? _time->UptimeMs() : _time->ServerTimestampMs();
}

void CountdownTimer::OnUpdate() {
  if (!_target) {
    return;
  }
  if (_token.IsCancelled()) {
    Cancel();
    return;
  }
  std::int64_t left = *_target - GetCurrentTime(_type);
  if (left <= 0) {
    Cancel();  // before the callback, which may begin the next run
    if (Callback callback = std::exchange(_callback, {})) {
      callback();
    }
    return;
  }
  SetText(WriteTime(left / 1000, *_format));
  if (_circle) {
    float share = static_cast<float>(left) / static_cast<float>(*_target - _start);
    _circle->SetAmount(_fills ? 1 - share : share);
  }
}

}  // namespace client
