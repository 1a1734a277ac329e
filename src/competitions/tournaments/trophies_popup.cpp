/*
 * Builds a tab for each loaded city and redraws the popup whenever a tab is turned on. ShowCity
 * looks up the highest tier that the player has won, and from it come the title's count, the
 * locked state of each trophy and the scroll position. TournamentsService must have loaded its
 * cities before Initialize runs, because tabs are created only there.
 */
#include "trophies_popup.h"

#include "players/badge/trophy_group_preview.h"
#include "services/configs/presets_service.h"
#include "tournaments_service.h"
#include "trophy_item.h"

namespace client {

void TrophiesPopup::Initialize(const std::string& cityId) {
  for (const data::City& city : _tournaments->Cities()) {
    auto& tab = Make<TrophyGroupPreview>(*_tabs);
    tab.Initialize(*_presets->TournamentPresets.GetCityPresetOrDefault(city.CityId));  // never null: see Cities()
    _tabs->Add(tab);
    // Captures a copy of the city, because a reload replaces the service's vector while the popup
    // may still be open.
    tab.Changed.Add(this, [this, city](bool isOn) {
      if (isOn) {
        ShowCity(city);
      }
    });
    // Must come after the handler is added, since turning the tab on is what shows the first city.
    if (city.CityId == cityId) {
      tab.Set(true);
    }
  }
}

void TrophiesPopup::ShowCity(const data::City& city) {
  const data::CityPreset& preset = *_presets->TournamentPresets.GetCityPresetOrDefault(city.CityId);
  int achievedTier = _tournaments->FindTrophy(city.CityId).TrophyTier.value_or(0);  // 0 if the player has no trophy
  _title->SetTextWithLocalizedValues("{0} {1}/{2}", {preset.CityNameKey, achievedTier, city.CityTrophyTiers.size()});
  _description->SetTextWithLocalizedValues("ui.modal.text.tournaments_city_trophy", {preset.CityNameKey});
  ApplyCityLook(preset.Colors);
  ShowTrophies(city, achievedTier);
}

void TrophiesPopup::ApplyCityLook(const data::CityColors& colours) {
  _title->SetTint({colours.TitleGradient1, colours.TitleGradient2});
  _background->SetFill({colours.BackgroundGradient1, colours.BackgroundGradient2});
  _glow->SetFill(draw::Fill::Radial(colours.GlowColor, colours.GlowColor.Faded(0)));
  _logoEmoji->SetText(colours.CityLogo);
}

/// Shows all trophies of a city, and scrolls to the highest one that the player has won.
void TrophiesPopup::ShowTrophies(const data::City& city, int achievedTier) {
  constexpr float ScrollSeconds = 0.5f;
  std::vector<TrophyModel> trophies;
  for (const data::CityTrophyTier& tier : city.CityTrophyTiers) {
    // A won tier includes the lower ones: with tier 2, trophies 1 and 2 are unlocked and 3 is
    // locked.
    bool isUnlocked = tier.Tier <= achievedTier;
    trophies.push_back({{city.CityId, tier.Tier, tier.CityPointsRewardMultiplier}, isUnlocked});
  }
  _trophies->Show<TrophyItem>(std::move(trophies));
  if (!city.CityTrophyTiers.empty()) {
    _trophies->JumpTo(0);
  }
  if (achievedTier > 0) {
    // Tiers count from 1 and list items from 0, so tier 3 is item 2. This relies on the tiers
    // being listed in ascending order without gaps.
    auto highestTrophy = static_cast<std::size_t>(achievedTier - 1);
    _trophies->ScrollTo(highestTrophy, ScrollSeconds, {.viewFraction = 0.5f, .itemFraction = 0.5f});
  }
}

}  // namespace client
