#pragma once

#include "engine/ui/controls.h"
#include "ui/states/states.h"
#include "ui/widgets/widget_timer.h"

namespace client {

class LeaguesService;
class PresetsService;

/// A gauge that shows how the player is doing in the league. Its needle points to the zone for relegation, staying or
/// promotion.
class LeagueWidget : public Component {
 public:
  LeagueWidget();

  Event<> Clicked;

 private:
  void Refresh();
  void ShowGauge(int place);
  void MoveNeedle(float distanceFromFirst);

  Inject<LeaguesService> _leagues;
  Inject<PresetsService> _presets;
  Inject<draw::Fonts> _pictures;
  Child<States> _look{"look"};
  Child<States> _zone{"zone"};
  Child<Button> _openButton{"open"};
  Child<Box> _glow{"glow"};
  Child<Picture> _icon{"icon"};
  Child<Text> _place{"place"};
  Child<Box> _redZone{"redZone"};
  Child<Box> _yellowZone{"yellowZone"};
  Child<Box> _greenZone{"greenZone"};
  Child<Node> _needle{"needle"};
  Child<WidgetTimer> _timer{"timer"};
  float _needleAngle = -90;
};

}  // namespace client
