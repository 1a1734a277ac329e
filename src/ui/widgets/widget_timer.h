#pragma once

#include <functional>

#include "client.h"
#include "engine/scene/graphics.h"
#include "ui/states/states.h"

namespace client {

class TimeService;

/// Shows the time left until a date, in days, hours, minutes and seconds. Leading units that are 0 are hidden. The
/// timer also switches its States to DaysLeft, Normal or MinutesLeft, depending on the time left.
class WidgetTimer : public Component {
 public:
  /// Calls `callback` once the date has passed. If the timer is hidden at that time, waits until it is shown again.
  void SetFinishDate(std::int64_t timestampSeconds, std::function<void()> callback = {});

  void OnEnable() override { RestartRefresh(); }

 protected:
  virtual void UpdateTimerText();

  std::optional<std::int64_t> _finishMs;

 private:
  struct Unit {
    OptionalChild<Node> block;
    OptionalChild<Text> text;
  };

  /// Formats and shows the value of a unit, or hides the unit.
  static void ShowUnit(const Unit& unit, bool isShown, std::int64_t value, std::string_view format);
  double SecondsToNextChange() const;
  void RestartRefresh();
  Task<> Refresh(int generation);

  Inject<TimeService> _time;
  OptionalChild<States> _digitStates{"digits"};
  Unit _days{OptionalChild<Node>("days"), OptionalChild<Text>("daysText")};
  Unit _hours{OptionalChild<Node>("hours"), OptionalChild<Text>("hoursText")};
  Unit _minutes{OptionalChild<Node>("minutes"), OptionalChild<Text>("minutesText")};
  Child<Text> _seconds{"secondsText"};
  std::function<void()> _callback;
  int _generation = 0;  // incremented whenever a refresh loop starts
};

}  // namespace client
