#pragma once

#include <functional>

#include "client.h"
#include "engine/scene/graphics.h"
#include "ui/states/states.h"

namespace client {

class TimeService;

/// Shows how much time is left until a date: days, hours and minutes as long as there are any, and seconds. Its States
/// get Normal, DaysLeft or MinutesLeft.
class WidgetTimer : public Component {
 public:
  /// `callback` is called once the date has passed, while this is shown.
  void SetFinishDate(std::int64_t timestampSeconds, std::function<void()> callback = {});

  void OnEnable() override;

 protected:
  virtual void UpdateTimerText();

  std::optional<std::int64_t> _finishMs;

 private:
  struct Unit {
    OptionalChild<Node> block;
    OptionalChild<Text> text;
  };

  static void Show(const Unit& unit, std::int64_t total, std::int64_t part, bool isPadded);
  Task<> Refresh(int run);

  Inject<TimeService> _time;
  OptionalChild<States> _digits{"digits"};
  Unit _days{OptionalChild<Node>("days"), OptionalChild<Text>("daysText")};
  Unit _hours{OptionalChild<Node>("hours"), OptionalChild<Text>("hoursText")};
  Unit _minutes{OptionalChild<Node>("minutes"), OptionalChild<Text>("minutesText")};
  Child<Text> _seconds{"secondsText"};
  std::function<void()> _callback;
  int _run = 0;  // one for each time it is shown
};

}  // namespace client
