/*
 * Shows the player's ID and the expected end of maintenance, and closes when the watcher reports
 * completion. The waiting task starts on activation, while each update compares the watcher's
 * current end date with the one on display.
 */
#include "maintenance_screen.h"

#include "data/player_profile_data.h"
#include "services/configs/technical_works_watcher.h"
#include "services/player/player_profile_service.h"
#include "util/text_helper.h"

namespace client {

void MaintenanceScreen::OnActivate() {
  ScreenBase::OnActivate();
  std::int64_t playerId = _playerProfileService->PlayerProfile().Id;
  _playerId->SetActive(playerId != 0);
  if (playerId != 0) {
    _playerId->ShowPlayerId(playerId);
  }
  Start(CloseWhenDone());
}

Task<> MaintenanceScreen::CloseWhenDone() {
  co_await _technicalWorksWatcher->Completion();
  Close();
}

/// Updates the displayed end date if the server has changed it.
void MaintenanceScreen::OnUpdate() {
  const auto& maintenance = _technicalWorksWatcher->TechnicalWorks();
  // A missing end date also differs from the initial 0, so the first update then shows the panel
  // without a date. If the watcher has no maintenance data, the panels stay as they are.
  if (!maintenance || _shownEndDate == maintenance->EndDate) {
    return;
  }
  _shownEndDate = maintenance->EndDate;
  _datePanel->SetActive(maintenance->EndDate.has_value());
  _noDatePanel->SetActive(!maintenance->EndDate);
  if (maintenance->EndDate) {
    _date->SetText(FormatLocalDate(*maintenance->EndDate, "%d.%m.%y, %H:%M"));
  }
}

}  // namespace client
