#include "trophy_component.h"

#include "data/tournaments.h"
#include "services/configs/presets_service.h"

namespace client {

void TrophyComponent::SetTrophy(const std::string& cityId, std::optional<int> trophyTier) {
  bool isThere = !cityId.empty() && trophyTier;
  _cityId = isThere ? cityId : "";
  _trophyTier = isThere ? trophyTier : std::nullopt;
  const data::TournamentPresets& presets = _presets->TournamentPresets;
  const data::TrophyPreset& preset =
      isThere ? presets.GetTrophyOrDefaultPreset(cityId, *trophyTier) : presets.DefaultTrophy;
  _icon = isThere || _showPlaceholder ? _pictures->FindPicture(preset.TrophySprite) : nullptr;
  _trophyIconImage->SetPicture(_icon);
  _glow->SetFill(GlowOf(preset, *_presets));
  _trophyEffect->Show(isThere ? preset.EffectPrefab : "");
}

void TrophyComponent::UpdateTrophy(const std::optional<data::Trophy>& trophy) {
  if (_oldTrophyIconImage) {
    _oldTrophyIconImage->SetPicture(_icon);
  }
  if (_animator) {
    _animator->Pull("Reward");
  }
  if (trophy) {
    SetTrophy(trophy->CityId, trophy->TrophyTier);
  } else {
    ClearTrophy();
  }
}

}  // namespace client
