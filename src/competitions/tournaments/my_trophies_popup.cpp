/*
 * Lists the player's trophies from those that the service already holds, without requesting them,
 * and leaves out cities that have no preset.
 */
#include "my_trophies_popup.h"

#include "services/configs/presets_service.h"
#include "tournaments_service.h"
#include "trophy_item.h"

namespace client {

/// Closes immediately if the trophies have not been loaded yet.
void MyTrophiesPopup::OnActivate() {
  if (!_tournaments->Trophies()) {
    CloseSilent();
    return;
  }
  PopupBase::OnActivate();
  std::vector<TrophyModel> trophies;
  for (const data::Trophy& trophy : *_tournaments->Trophies()) {
    if (_presets->TournamentPresets.GetCityPresetOrDefault(trophy.CityId)) {
      // A trophy without a tier stays in the list, but as locked.
      bool isUnlocked = trophy.TrophyTier.has_value();
      trophies.push_back({trophy, isUnlocked});
    }
  }
  _trophies->Show<TrophyItem>(std::move(trophies));
}

}  // namespace client
