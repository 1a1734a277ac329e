/*
 * Fills a trophy card from tournament presets. SetData() first returns the card to its placeholder
 * state, then adds the trophy, its name and, if there is one, its boost. Many parts are optional
 * in the template and are skipped if absent.
 */
#include "trophy_container.h"

#include <cmath>

#include "engine/core/random.h"
#include "services/configs/presets_service.h"
#include "util/text_helper.h"

namespace client {

void TrophyContainer::SetData(const data::Trophy& trophy) {
  // Removes what the previous trophy left behind. If the new trophy has no preset, the card simply
  // stays in this state.
  Clear();
  const data::TournamentPresets& presets = _presetsService->TournamentPresets;
  // A trophy without a tier is treated as tier 1, both in the lookup and in the Roman numeral.
  int tier = trophy.TrophyTier.value_or(1);
  const data::TrophyPreset* preset = presets.FindTrophy(trophy.CityId, tier);
  if (!preset) {
    return;
  }
  ShowTrophy(*preset);
  if (_trophyName) {
    const std::string& city = presets.GetCityPresetOrDefault(trophy.CityId)->CityNameKey;
    _trophyName->SetTextWithLocalizedValues("{0} {1}", {city, ToRoman(tier)});
  }
  // The multiplier includes the base reward, so 1.25 means a boost of 0.25. A missing multiplier
  // gives 0, and the boost then stays hidden.
  double boost = trophy.CityPointsRewardMultiplier.value_or(1) - 1;
  if (boost > 0) {
    ShowBoost(boost);
  }
}

/// Trophies without an effect of their own get a shine animation. A random delay keeps several trophies from shining in
/// sync.
void TrophyContainer::ShowTrophy(const data::TrophyPreset& preset) {
  _placeholder->SetActive(false);
  _trophyImage->SetPicture(_pictures->FindPicture(preset.TrophySprite));
  _glow->SetFill(GlowOf(preset, *_presetsService));
  _trophyEffect->Show(preset.EffectPrefab);
  if (preset.EffectPrefab.empty()) {
    constexpr float MaxDelaySeconds = 4;
    _shineMotion = Play().Wait(Random().Number(0, MaxDelaySeconds)).Then([this] { _shineAnimator->Set("Shining", 1); });
  }
}

void TrophyContainer::ShowBoost(double boost) {
  if (_boostContainer) {
    _boostContainer->SetActive(true);
  }
  if (_boostText) {
    // Rounds because 1.15 - 1 is slightly less than 0.15 in floating point. Truncating would show
    // "+14%" instead of "+15%".
    _boostText->SetText("+" + std::to_string(std::lround(boost * 100)) + "%");
  }
  SetBetterBoost(false);  // until the caller has compared it with the player's current boost
}

void TrophyContainer::SetBetterBoost(bool isBoostBetter) {
  if (_boostLook) {
    _boostLook->ApplyItems(isBoostBetter ? "Boost" : "NoBoost");
  }
}

void TrophyContainer::Clear() {
  if (_trophyName) {
    _trophyName->SetText("ui.profile.caption.trophy_placeholder");
  }
  if (_boostContainer) {
    _boostContainer->SetActive(false);
  }
  // The delayed start is stopped before the animator is reset. Otherwise it could make the emptied
  // card, or the next trophy, shine.
  _shineMotion.Kill();
  _shineAnimator->Set("Shining", 0);
  _glow->SetFill(draw::Transparent);
  _trophyEffect->Show("");
  _trophyImage->SetPicture(nullptr);
  _placeholder->SetActive(true);
}

}  // namespace client
