/*
 * Shows trophies as selectable items, in one popup for the player's own and in another for all
 * tiers of a city. Both popups turn the data of the tournaments service into TrophyModel entries
 * and hand them to a list of TrophyItem. An item lets the player equip or remove its trophy
 * through that service, and draws its mark anew when the profile reports an update.
 */
#include "trophies_popups.h"

#include "services/configs/presets_service.h"
#include "services/player/player_profile_service.h"
#include "tournaments_service.h"

namespace client {

// TrophyItem

TrophyItem::TrophyItem() {
  _select->Changed.Add(this, &TrophyItem::OnSelected);
  _equip->Clicked.Add(this, &TrophyItem::Equip);
  _profile->ProfileUpdated.Add(this, &TrophyItem::ShowEquipped);
}

// Puts the item back into its unselected state. The toggle is reset quietly, so the animator flag
// and the equip button are reset here by hand as well.
void TrophyItem::Show(const TrophyModel& model) {
  _model = model;
  _select->SetQuietly(false);
  _animator->Set("Selected", false);
  _animator->Set("Unlocked", model.IsUnlocked);
  _animator->Set("Purchased", model.IsUnlocked);
  _animator->Set("Locked", !model.IsUnlocked);
  if (model.IsUnlocked) {
    _animator->Pull("IsNotApplied");
  }
  _equip->SetInteractable(false);
  _sound->SetEnabled(model.IsUnlocked);
  _trophy->SetData(model.Trophy);
  ShowEquipped();
}

// City and tier must both match, so another tier of the same city does not count as equipped.
bool TrophyItem::IsEquipped() const {
  const auto& selected = _profile->PlayerProfile().SelectedTrophy;
  return selected.CityId == _model.Trophy.CityId && selected.TrophyTier == _model.Trophy.TrophyTier;
}

void TrophyItem::ShowEquipped() { _animator->Set("Applied", _model.IsUnlocked && IsEquipped()); }

/// One at a time.
void TrophyItem::OnSelected(bool isSelected) {
  // A locked trophy can still be touched, but it neither looks selected nor enables the button.
  _equip->SetInteractable(isSelected && _model.IsUnlocked);
  _animator->Set("Selected", isSelected && _model.IsUnlocked);
  // Deselection has to end here. Switching off the other items below brings them back into this
  // method with false, and they must not go on to switch off their neighbours.
  if (!isSelected) {
    return;
  }
  LogInfo("Item {0} selected", _model.Trophy.CityId);
  if (const data::CityPreset* city = _presets->TournamentPresets.GetCityPresetOrDefault(_model.Trophy.CityId)) {
    _equipText->SetText(IsEquipped() ? city->Texts.DeselectTrophyKey : city->Texts.SelectTrophyKey);
  }
  GetNode().Parent()->ForEachBelow<TrophyItem>([this](TrophyItem& other) {
    if (&other != this) {
      other._select->Set(false);
    }
  });
}

// Does not wait for the request. Switching the toggle off also disables the button through
// OnSelected, and the mark follows with the next profile update.
void TrophyItem::Equip() {
  core::Start(IsEquipped() ? _tournaments->DeselectTrophy() : _tournaments->SelectTrophy(_model.Trophy.CityId));
  _select->Set(false);
}

// MyTrophiesPopup

/// Closes at once as long as it is not known which there are.
void MyTrophiesPopup::OnActivate() {
  if (!_tournaments->Trophies()) {
    CloseSilent();
    return;
  }
  PopupBase::OnActivate();
  std::vector<TrophyModel> trophies;
  for (const data::Trophy& trophy : *_tournaments->Trophies()) {
    // Trophies of cities without a preset are left out. One without a tier has not been won yet
    // and appears locked.
    if (_presets->TournamentPresets.GetCityPresetOrDefault(trophy.CityId)) {
      trophies.push_back({trophy, trophy.TrophyTier.has_value()});
    }
  }
  _trophies->Show<TrophyItem>(std::move(trophies));
}

// TrophiesPopup

void TrophiesPopup::Initialize(const std::string& cityId) {
  for (const data::City& city : _tournaments->Cities()) {
    auto& tab = Make<TrophyGroupPreview>(*_tabs);
    tab.Initialize(*_presets->TournamentPresets.GetCityPresetOrDefault(city.CityId));
    _tabs->Add(tab);
    // Added before the tab is set below, so that choosing the first tab already shows its city.
    // The handler keeps its own copy of the city for later clicks.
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

// A city that is missing and a trophy without a tier both give 0, as does a list that has not
// loaded.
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
    // With tier 2 out of 3, the first two are unlocked and the third is locked.
    trophies.push_back({{city.CityId, each.Tier, each.CityPointsRewardMultiplier}, each.Tier <= tier});
  }
  _trophies->Show<TrophyItem>(std::move(trophies));
  if (!city.CityTrophyTiers.empty()) {
    _trophies->JumpTo(0);
  }
  // Tiers count from 1 and list items from 0, so tier 3 scrolls to item 2. This relies on the
  // tiers being listed in order without gaps. With tier 0 the list stays at its start.
  if (tier > 0) {
    _trophies->ScrollTo(static_cast<std::size_t>(tier - 1), Seconds, {.ofView = 0.5f, .ofItem = 0.5f});
  }
}

}  // namespace client
