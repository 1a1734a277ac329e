/*
 * Formats durations and runs a label that counts down to a point in time. The Run methods all end
 * in RunUntilTimestampMilliseconds, which stores the target on the clock that the timer type
 * selects. OnUpdate compares the same clock with the target, refreshes the text and the circle,
 * and calls the callback once when the time is up.
 */
#include "countdown_timer.h"

#include <fmt/format.h>

#include "runtime/time_service.h"

namespace client {

std::string FormatDuration(std::int64_t seconds, std::string_view format) {
  constexpr std::int64_t Minute = 60;
  constexpr std::int64_t Hour = 60 * Minute;
  constexpr std::int64_t Day = 24 * Hour;
  // Callers pass the placeholder without its closing brace, so that "{0:02}" is found as well as
  // "{0}".
  auto contains = [format](std::string_view placeholder) { return format.find(placeholder) != format.npos; };
  bool showsHours = contains("{0");
  bool showsMinutes = contains("{1");
  bool showsDays = contains("{3");
  // A unit is taken out of the seconds only if the format shows it. 90000 seconds become "1d
  // 01:00" with "{3}d {0:02}:{1:02}", but "25:00:00" with the default format.
  std::int64_t days = seconds / Day;
  if (showsDays) {
    seconds %= Day;
  }
  std::int64_t hours = seconds / Hour;
  if (showsHours) {
    seconds %= Hour;
  }
  std::int64_t minutes = seconds / Minute;
  if (showsMinutes) {
    seconds %= Minute;
  }
  return fmt::format(fmt::runtime(format), hours, minutes, seconds, days);
}

void CountdownTimer::RunUntilTimestampSeconds(std::int64_t timestampSeconds, Callback callback, TimerType type,
                                              CancellationToken token) {
  RunUntilTimestampMilliseconds(timestampSeconds * 1000, std::move(callback), type, std::move(token));
}

void CountdownTimer::RunForSeconds(std::int64_t seconds, Callback callback, TimerType type, CancellationToken token) {
  RunUntilTimestampMilliseconds(GetCurrentTime(type) + seconds * 1000, std::move(callback), type, std::move(token));
}

void CountdownTimer::RunUntilTimestampMilliseconds(std::int64_t timestampMs, Callback callback, TimerType type,
                                                   CancellationToken token) {
  _startMs = GetCurrentTime(type);
  _targetMs = timestampMs;
  _callback = std::move(callback);
  _type = type;
  _token = std::move(token);
}

std::int64_t CountdownTimer::GetCurrentTime(TimerType type) const {
  return type == TimerType::DeviceTime ? _time->UptimeMs() : _time->ServerTimestampMs();
}

void CountdownTimer::OnUpdate() {
  if (!_targetMs) {
    return;
  }
  if (_token.IsCancelled()) {
    Cancel();
    return;
  }
  std::int64_t remainingMs = *_targetMs - GetCurrentTime(_type);
  if (remainingMs <= 0) {
    Cancel();  // before the callback, which may start a new countdown
    // Moved out before the call, because a Run method called inside would otherwise overwrite the
    // function that is still executing.
    Callback callback = std::exchange(_callback, {});
    if (callback) {
      callback();
    }
    return;
  }
  // Cuts off fractions: 1999 ms show as 1 second, and the last 999 ms as 0.
  SetText(FormatDuration(remainingMs / 1000, *_format));
  if (_circle) {
    // With 2500 ms left of 10000, the circle is filled to 0.25, or to 0.75 if it fills up.
    float remainingFraction = static_cast<float>(remainingMs) / static_cast<float>(*_targetMs - _startMs);
    _circle->SetFillAmount(_fillsUp ? 1 - remainingFraction : remainingFraction);
  }
}

}  // namespace client
