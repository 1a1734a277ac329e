/*
 * Shows how long the player has been waiting and colours the loader in the style of the table's
 * city.
 */
#include "tournament_waiting_players_screen.h"

#include "services/configs/presets_service.h"
#include "tournament_stage.h"
#include "ui/widgets/countdown_timer.h"

namespace client {

void TournamentWaitingPlayersScreen::OnCreate() {
  _startTime = Loop::Current().RealTime.Now();
  _room->Updated.Add(this, &TournamentWaitingPlayersScreen::Refresh);
  Refresh();
}

void TournamentWaitingPlayersScreen::OnUpdate() {
  int seconds = static_cast<int>(Loop::Current().RealTime.Now() - _startTime);
  // Rewrites the text only when the whole second changes. The initial -1 makes the first update
  // show 0.
  if (seconds != _shownSeconds) {
    _shownSeconds = seconds;
    _timer->SetText(FormatDuration(seconds, "{1:02}:{2:02}"));
  }
}

void TournamentWaitingPlayersScreen::Refresh() {
  const TournamentStage* stage = AsTournamentStage(_room->RoomUpdateData());
  if (!stage || stage->CityId == _cityId) {
    return;
  }
  _cityId = stage->CityId;
  const data::TablePreset& table = _presets->GamePresets.GetTablePreset(_cityId);
  Colour lastRingColour = table.WaitingColor;
  for (std::size_t i = 0; i < _loaderRings.size(); ++i) {
    // With three rings the fractions are 0, 1/3 and 2/3, so the end colour itself is not reached.
    // The text takes the last ring's colour.
    float fraction = static_cast<float>(i) / static_cast<float>(_loaderRings.size());
    lastRingColour = Mix(table.WaitingColor, table.WaitingEndColor, fraction);
    _loaderRings[i]->SetFill(lastRingColour);
  }
  _waitingPlayersText->SetColour(lastRingColour);
}

}  // namespace client
