#include "trophy_item.h"

#include "data/presets.h"
#include "services/configs/presets_service.h"
#include "services/player/player_profile_service.h"
#include "tournaments_service.h"
#include "ui/widgets/busy.h"

namespace client {

TrophyItem::TrophyItem() {
  _select->Changed.Add(this, &TrophyItem::OnSelected);
  _equip->Clicked.Add(this, &TrophyItem::Equip);
  _profile->ProfileUpdated.Add(this, &TrophyItem::ShowEquipped);
}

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

bool TrophyItem::IsEquipped() const {
  const auto& selected = _profile->PlayerProfile().SelectedTrophy;
  return selected.CityId == _model.Trophy.CityId && selected.TrophyTier == _model.Trophy.TrophyTier;
}

void TrophyItem::ShowEquipped() { _animator->Set("Applied", _model.IsUnlocked && IsEquipped()); }

/// One at a time.
void TrophyItem::OnSelected(bool isSelected) {
  _equip->SetInteractable(isSelected && _model.IsUnlocked);
  _animator->Set("Selected", isSelected && _model.IsUnlocked);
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

Task<> TrophyItem::Equip() {
  {
    Busy busy({&*_equip, &*_select});
    co_await (IsEquipped() ? _tournaments->DeselectTrophy() : _tournaments->SelectTrophy(_model.Trophy.CityId));
  }
  _equip->SetInteractable(false);
  _select->Set(false);
}

}  // namespace client
