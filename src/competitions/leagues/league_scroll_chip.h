#pragma once

#include "data/presets.h"
#include "engine/scene/animator.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// A league in the LeaguesSlider.
class LeagueScrollChip : public Component {
 public:
  void SetData(const data::LeaguePreset& preset, bool isActive);

  /// Sets the distance from the middle of the slider, in units of one LeagueScrollChip.
  void SetDistance(float distance) { _animator->Set("Time", distance); }

 private:
  Inject<draw::Fonts> _pictures;
  Child<Animator> _animator{"animator"};
  Child<Box> _background{"background"};
  Child<Picture> _icon{"icon"};
  Child<LocalizedText> _name{"name"};
  Child<Node> _arrow{"arrow"};
};

}  // namespace client
