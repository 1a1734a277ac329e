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

/// The server may change the date.
void MaintenanceScreen::OnUpdate() {
  const auto& works = _technicalWorksWatcher->TechnicalWorks();
  if (!works || std::exchange(_shownEnd, works->EndDate) == works->EndDate) {
    return;
  }
  _withDate->SetActive(works->EndDate.has_value());
  _withoutDate->SetActive(!works->EndDate);
  if (works->EndDate) {
    _date->SetText(ToLocalDate(*works->EndDate, "%d.%m.%y, %H:%M"));
  }
}

}  // namespace client
