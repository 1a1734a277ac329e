#pragma once

#include "data/presets.h"
#include "engine/scene/animator.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// The icon of a league in the LeaguesSlider.
class LeagueScrollChip : public Component {
 public:
  void SetData(const data::LeaguePreset& preset, bool isActive);

  /// Sets the distance from the middle of the slider, in chips. A chip is invisible at a distance of 2 or more.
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
