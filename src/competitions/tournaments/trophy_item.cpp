/*
 * Shows one trophy of a list and lets the player equip it in two steps: selecting the item enables
 * the equip button, and the button sends the request. The equipped mark follows the player's
 * profile, so it changes on ProfileUpdated and not when the button is clicked.
 */
#include "trophy_item.h"

#include "data/presets.h"
#include "services/configs/presets_service.h"
#include "services/player/player_profile_service.h"
#include "tournaments_service.h"
#include "ui/widgets/busy_guard.h"

namespace client {

TrophyItem::TrophyItem() {
  _selectToggle->Changed.Add(this, &TrophyItem::OnSelected);
  _equipButton->Clicked.Add(this, &TrophyItem::ToggleEquipped);
  _profile->ProfileUpdated.Add(this, &TrophyItem::UpdateEquipped);
}

void TrophyItem::Show(const TrophyModel& model) {
  _model = model;
  // Skips OnSelected, so the flag and the button that it would update are reset by hand in this
  // method.
  _selectToggle->SetWithoutNotifying(false);
  _animator->Set("Selected", false);
  // The next three flags mean the same, but animate different parts.
  _animator->Set("Unlocked", model.IsUnlocked);
  _animator->Set("Purchased", model.IsUnlocked);
  _animator->Set("Locked", !model.IsUnlocked);
  if (model.IsUnlocked) {
    _animator->Fire("IsNotApplied");  // a short bounce, also if the trophy is equipped
  }
  _equipButton->SetInteractable(false);
  _sound->SetEnabled(model.IsUnlocked);
  _trophy->SetData(model.Trophy);
  UpdateEquipped();
}

bool TrophyItem::IsEquipped() const {
  const auto& selected = _profile->PlayerProfile().SelectedTrophy;
  // The city alone isn't enough, because a player with tier 3 also has tiers 1 and 2 of that city
  // unlocked.
  return selected.CityId == _model.Trophy.CityId && selected.TrophyTier == _model.Trophy.TrophyTier;
}

void TrophyItem::UpdateEquipped() { _animator->Set("Applied", _model.IsUnlocked && IsEquipped()); }

void TrophyItem::OnSelected(bool isSelected) {
  _equipButton->SetInteractable(isSelected && _model.IsUnlocked);
  _animator->Set("Selected", isSelected && _model.IsUnlocked);
  if (!isSelected) {
    return;
  }
  LogInfo("Item {0} selected", _model.Trophy.CityId);
  if (const data::CityPreset* city = _presets->TournamentPresets.GetCityPresetOrDefault(_model.Trophy.CityId)) {
    _equipText->SetText(IsEquipped() ? city->Texts.DeselectTrophyKey : city->Texts.SelectTrophyKey);
  }
  DeselectOthers();
}

void TrophyItem::DeselectOthers() {
  GetNode().Parent()->ForEachInTree<TrophyItem>([this](TrophyItem& other) {
    if (&other != this) {
      // Runs OnSelected(false) on the other item, which returns before it gets to DeselectOthers,
      // so the calls don't go back and forth.
      other._selectToggle->Set(false);
    }
  });
}

Task<> TrophyItem::ToggleEquipped() {
  {
    BusyGuard busy({&*_equipButton, &*_selectToggle});
    if (IsEquipped()) {
      co_await _tournaments->DeselectTrophy();
    } else {
      co_await _tournaments->SelectTrophy(_model.Trophy.CityId);
    }
  }  // enables both controls again
  // Must come after the guard's scope, or the guard would enable the button again.
  _equipButton->SetInteractable(false);
  // Closes the selection whether or not the request succeeded. The button's text is chosen anew at
  // the next selection.
  _selectToggle->Set(false);
}

}  // namespace client
