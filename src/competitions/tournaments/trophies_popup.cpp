#include "trophies_popup.h"

#include "players/badge/trophy_group_preview.h"
#include "services/configs/presets_service.h"
#include "tournaments_service.h"
#include "trophy_item.h"

namespace client {

void TrophiesPopup::Initialize(const std::string& cityId) {
  for (const data::City& city : _tournaments->Cities()) {
    auto& tab = Make<TrophyGroupPreview>(*_tabs);
    tab.Initialize(*_presets->TournamentPresets.GetCityPresetOrDefault(city.CityId));
    _tabs->Add(tab);
    tab.Changed.Add(this, [this, city](bool isOn) {
      if (isOn) {
        ShowCity(city);
      }
    });
    if (city.CityId == cityId) {
      tab.Set(true);
    }
  }
}

int TrophiesPopup::TierIn(const std::string& cityId) const {
  const std::vector<data::Trophy> trophies = _tournaments->Trophies().value_or(std::vector<data::Trophy>());
  auto found = std::ranges::find(trophies, cityId, &data::Trophy::CityId);
  return found == trophies.end() ? 0 : found->TrophyTier.value_or(0);
}

/// The highest one that the player has comes into the middle.
void TrophiesPopup::ShowCity(const data::City& city) {
  constexpr float Seconds = 0.5f;
  const data::CityPreset& preset = *_presets->TournamentPresets.GetCityPresetOrDefault(city.CityId);
  int tier = TierIn(city.CityId);
  _title->SetTextOfKeys("{0} {1}/{2}", {preset.CityNameKey, tier, city.CityTrophyTiers.size()});
  _title->SetTint({preset.Colors.TitleGradient1, preset.Colors.TitleGradient2});
  _description->SetTextOfKeys("ui.modal.text.tournaments_city_trophy", {preset.CityNameKey});
  _background->SetFill({preset.Colors.BackgroundGradient1, preset.Colors.BackgroundGradient2});
  _glow->SetFill(draw::Fill::Radial(preset.Colors.GlowColor, preset.Colors.GlowColor.Faded(0)));
  _logo->SetText(preset.Colors.CityLogo);
  std::vector<TrophyModel> trophies;
  for (const data::CityTrophyTier& each : city.CityTrophyTiers) {
    trophies.push_back({{city.CityId, each.Tier, each.CityPointsRewardMultiplier}, each.Tier <= tier});
  }
  _trophies->Show<TrophyItem>(std::move(trophies));
  if (!city.CityTrophyTiers.empty()) {
    _trophies->JumpTo(0);
  }
  if (tier > 0) {
    _trophies->ScrollTo(static_cast<std::size_t>(tier - 1), Seconds, {.ofView = 0.5f, .ofItem = 0.5f});
  }
}

}  // namespace client
