#pragma once

#include "client.h"
#include "engine/scene/template.h"

namespace data {
struct TrophyPreset;
}  // namespace data

namespace client {

class PresetsService;

/// Returns the fill for the glow behind a trophy.
draw::Fill GlowOf(const data::TrophyPreset& preset, const PresetsService& presets);

/// Plays the animated effect of a trophy, scaled to fit.
class TrophyEffect : public Component {
 public:
  /// Shows the effect with this template name. An empty name removes the current effect.
  void Show(const std::string& templateName);

  void OnLayout() override;

 private:
  static constexpr float DesignSize = 512;  // width and height of the effect templates

  WeakRef<Node> _effect;
  std::string _templateName;
};

}  // namespace client
