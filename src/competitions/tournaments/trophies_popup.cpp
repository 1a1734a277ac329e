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

int TrophiesPopup::GetTrophyTier(const std::string& cityId) const {
  const std::vector<data::Trophy> trophies = _tournaments->Trophies().value_or(std::vector<data::Trophy>());
  auto found = std::ranges::find(trophies, cityId, &data::Trophy::CityId);
  return found == trophies.end() ? 0 : found->TrophyTier.value_or(0);
}

/// Scrolls to the player's highest trophy.
void TrophiesPopup::ShowCity(const data::City& city) {
  constexpr float Seconds = 0.5f;
  const data::CityPreset& preset = *_presets->TournamentPresets.GetCityPresetOrDefault(city.CityId);
  int tier = GetTrophyTier(city.CityId);
  _title->SetTextWithLocalizedValues("{0} {1}/{2}", {preset.CityNameKey, tier, city.CityTrophyTiers.size()});
  _title->SetTint({preset.Colors.TitleGradient1, preset.Colors.TitleGradient2});
  _description->SetTextWithLocalizedValues("ui.modal.text.tournaments_city_trophy", {preset.CityNameKey});
  _background->SetFill({preset.Colors.BackgroundGradient1, preset.Colors.BackgroundGradient2});
  _glow->SetFill(draw::Fill::Radial(preset.Colors.GlowColor, preset.Colors.GlowColor.Faded(0)));
  _logo->SetText(preset.Colors.CityLogo);
  std::vector<TrophyModel> trophies;
  for (const data::CityTrophyTier& trophyTier : city.CityTrophyTiers) {
    trophies.push_back(
        {{city.CityId, trophyTier.Tier, trophyTier.CityPointsRewardMultiplier}, trophyTier.Tier <= tier});
  }
  _trophies->Show<TrophyItem>(std::move(trophies));
  if (!city.CityTrophyTiers.empty()) {
    _trophies->JumpTo(0);
  }
  if (tier > 0) {
    _trophies->ScrollTo(static_cast<std::size_t>(tier - 1), Seconds, {.viewFraction = 0.5f, .itemFraction = 0.5f});
  }
}

}  // namespace client
