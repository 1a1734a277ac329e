#include "widget_timer.h"

#include <fmt/format.h>

#include "runtime/time_service.h"

namespace client {

void WidgetTimer::SetFinishDate(std::int64_t timestampSeconds, std::function<void()> callback) {
  _finishMs = timestampSeconds * 1000;
  _callback = std::move(callback);
  UpdateTimerText();
  OnEnable();
}

void WidgetTimer::OnEnable() { Start(Refresh(++_run)); }

Task<> WidgetTimer::Refresh(int run) {
  while (run == _run && GetNode().IsShown()) {
    UpdateTimerText();
    std::int64_t left = _finishMs.value_or(0) - _time->ServerTimestampMs();
    co_await DelayScaled(left > 0 ? static_cast<double>(left % 1000 + 1) / 1000 : 1);  // until the number changes
  }
}

void WidgetTimer::UpdateTimerText() {
  if (!_finishMs) {
    return;
  }
  std::int64_t left = *_finishMs - _time->ServerTimestampMs();
  if (left < 0) {
    left = 0;
    if (std::function<void()> callback = std::exchange(_callback, {})) {
      callback();
    }
  }
  constexpr std::int64_t Hour = 3600;
  constexpr std::int64_t Day = 24 * Hour;
  std::int64_t seconds = left / 1000;
  bool isOverHour = left > Hour * 1000;
  bool isOverDay = left > Day * 1000;
  Show(_days, seconds / Day, seconds / Day, false);
  Show(_hours, seconds / Hour, seconds / Hour % 24, !isOverHour || isOverDay);
  Show(_minutes, seconds / 60, seconds / 60 % 60, isOverHour);
  _seconds->SetText(fmt::format("{:02}", seconds % 60));
  if (_digits) {
    _digits->ApplyItems(isOverDay ? "DaysLeft" : isOverHour ? "Normal" : "MinutesLeft");
  }
}

void WidgetTimer::Show(const Unit& unit, std::int64_t total, std::int64_t part, bool isPadded) {
  if (unit.text) {
    unit.text->SetText(fmt::format(fmt::runtime(isPadded ? "{:02}" : "{}"), part));
  }
  if (unit.block) {
    unit.block->SetActive(total > 0);
  }
}

}  // namespace client
