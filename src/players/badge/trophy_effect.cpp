/*
 * Creates the glow and the animated effect that accompany a trophy. Show() replaces the effect
 * node when the template name changes, and OnLayout() keeps its scale in step with the component's
 * size.
 */
#include "trophy_effect.h"

#include "services/configs/presets_service.h"

namespace client {

draw::Fill GlowOf(const data::TrophyPreset& preset, const PresetsService& presets) {
  Colour colour = preset.GlowColor.Color(presets.ColorPresets);
  return draw::Fill::Radial(colour.Faded(0.6f), colour.Faded(0));
}

void TrophyEffect::Show(const std::string& templateName) {
  // Showing the same trophy again doesn't restart its effect.
  if (_templateName == templateName) {
    return;
  }
  _templateName = templateName;
  if (_effect) {
    _effect->Destroy();
  }
  _effect = templateName.empty() ? nullptr : &MakeNode(*GetScope(), templateName, GetNode());
  OnLayout();  // scales the new effect
}

void TrophyEffect::OnLayout() {
  if (_effect) {
    // The shorter side decides, so the effect fits both ways: 256 by 300 gives a scale of 256 /
    // 512 = 0.5.
    _effect->SetScale(std::min(GetNode().Size(Width), GetNode().Size(Height)) / DesignSize);
  }
}

}  // namespace client
