/*
 * Refreshes a countdown in a loop that sleeps until the displayed second changes. The loop ends
 * when the timer is hidden, and OnEnable starts a new one. The time left is computed from the
 * server time on each refresh, so delays don't add up to an error.
 */
#include "widget_timer.h"

#include <fmt/format.h>

#include "runtime/time_service.h"

namespace client {

void WidgetTimer::SetFinishDate(std::int64_t timestampSeconds, std::function<void()> callback) {
  _finishMs = timestampSeconds * 1000;
  _callback = std::move(callback);
  UpdateTimerText();  // even if the timer is hidden
  RestartRefresh();
}

void WidgetTimer::RestartRefresh() {
  // Outdates the previous loop, which ends when it wakes up and compares its number.
  ++_generation;
  Start(Refresh(_generation));
}

Task<> WidgetTimer::Refresh(int generation) {
  while (generation == _generation && GetNode().IsShown()) {
    UpdateTimerText();
    co_await DelayScaled(SecondsToNextChange());
  }
}

double WidgetTimer::SecondsToNextChange() const {
  std::int64_t remainingMs = _finishMs.value_or(0) - _time->ServerTimestampMs();
  // Waits 1 ms beyond the full second: with 2300 ms left, the delay is 301 ms, and the text
  // changes from 2 to 1. Without time left, it checks once per second.
  return remainingMs > 0 ? static_cast<double>(remainingMs % 1000 + 1) / 1000 : 1;
}

void WidgetTimer::UpdateTimerText() {
  if (!_finishMs) {
    return;
  }
  std::int64_t remainingMs = *_finishMs - _time->ServerTimestampMs();
  if (remainingMs < 0) {
    remainingMs = 0;
    // Emptied before the call, because later refreshes still find the date in the past and must
    // not call it again.
    std::function<void()> callback = std::exchange(_callback, {});
    if (callback) {
      callback();
    }
  }
  constexpr std::int64_t Hour = 3600;
  constexpr std::int64_t Day = 24 * Hour;
  constexpr std::string_view Unpadded = "{}";
  constexpr std::string_view PaddedToTwoDigits = "{:02}";
  std::int64_t seconds = remainingMs / 1000;
  bool isOverHour = remainingMs > Hour * 1000;
  bool isOverDay = remainingMs > Day * 1000;
  ShowUnit(_days, seconds >= Day, seconds / Day, Unpadded);
  // Only the leading unit is unpadded: 90061 seconds give 1, 01, 01 and 01, while 300 seconds give
  // 5 minutes and 00 seconds.
  ShowUnit(_hours, seconds >= Hour, seconds / Hour % 24, isOverHour && !isOverDay ? Unpadded : PaddedToTwoDigits);
  ShowUnit(_minutes, seconds >= 60, seconds / 60 % 60, isOverHour ? PaddedToTwoDigits : Unpadded);
  _seconds->SetText(fmt::format(PaddedToTwoDigits, seconds % 60));
  if (_digitStates) {
    std::string_view stateWithinDay = isOverHour ? "Normal" : "MinutesLeft";
    _digitStates->ApplyItems(isOverDay ? "DaysLeft" : stateWithinDay);
  }
}

void WidgetTimer::ShowUnit(const Unit& unit, bool isShown, std::int64_t value, std::string_view format) {
  if (unit.text) {
    unit.text->SetText(fmt::format(fmt::runtime(format), value));
  }
  if (unit.block) {
    unit.block->SetActive(isShown);
  }
}

}  // namespace client
