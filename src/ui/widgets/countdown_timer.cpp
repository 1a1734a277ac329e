#include "countdown_timer.h"

#include <fmt/format.h>

#include "runtime/time_service.h"

namespace client {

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
  return type == TimerType::DeviceTime ? _time->DeviceTimestampMs() : _time->ServerTimestampMs();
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
  std::int64_t seconds = left / 1000;
  SetText(fmt::format(fmt::runtime(*_format), seconds / 3600 % 24, seconds / 60 % 60, seconds % 60, seconds / 86400));
  if (_circle) {
    float share = static_cast<float>(left) / static_cast<float>(*_target - _start);
    _circle->SetAmount(_fills ? 1 - share : share);
  }
}

}  // namespace client
