#pragma once

#include "data/presets.h"
#include "engine/scene/animator.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// The icon of a league in the LeaguesSlider.
class LeagueScrollChip : public Component {
 public:
  /// `isActive` marks the player's own league.
  void SetData(const data::LeaguePreset& preset, bool isActive);

  /// Sets how many icons this one is away from the middle of the slider. At 2 or more, it is invisible.
  void SetDistance(float distance) {
    constexpr float MaxDistance = 2;
    _animator->Set("Time", std::min(distance, MaxDistance));
  }

 private:
  Inject<draw::Fonts> _pictures;
  Child<Animator> _animator{"animator"};
  Child<Box> _background{"background"};
  Child<Picture> _icon{"icon"};
  Child<LocalizedText> _name{"name"};
  Child<Node> _arrow{"arrow"};
};

}  // namespace client
