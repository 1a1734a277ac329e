/*
 * Translates a city and a tier into a preset, and applies its picture, glow and effect. The sprite
 * is remembered so that UpdateTrophy() can show it as the outgoing icon.
 */
#include "trophy_component.h"

#include "data/tournaments.h"
#include "services/configs/presets_service.h"

namespace client {

void TrophyComponent::SetTrophy(const std::string& cityId, std::optional<int> trophyTier) {
  // A city without a tier, or a tier without a city, counts as no trophy, and the getters then
  // report neither.
  bool hasTrophy = !cityId.empty() && trophyTier;
  _cityId = hasTrophy ? cityId : "";
  _trophyTier = hasTrophy ? trophyTier : std::nullopt;
  const data::TournamentPresets& presets = _presets->TournamentPresets;
  const data::TrophyPreset& preset =
      hasTrophy ? presets.GetTrophyOrDefaultPreset(cityId, *trophyTier) : presets.DefaultTrophy;
  bool hasIcon = hasTrophy || _showPlaceholder;
  _icon = hasIcon ? _pictures->FindPicture(preset.TrophySprite) : nullptr;
  _trophyIconImage->SetPicture(_icon);
  _glow->SetFill(GlowOf(preset, *_presets));
  _trophyEffect->Show(hasTrophy ? preset.EffectPrefab : "");
}

void TrophyComponent::UpdateTrophy(const std::optional<data::Trophy>& trophy) {
  if (_oldTrophyIconImage) {
    // Has to happen before SetTrophy() or ClearTrophy(), because both replace `_icon`.
    _oldTrophyIconImage->SetPicture(_icon);
  }
  if (_animator) {
    _animator->Fire("Reward");
  }
  if (trophy) {
    SetTrophy(trophy->CityId, trophy->TrophyTier);
  } else {
    ClearTrophy();
  }
}

}  // namespace client
