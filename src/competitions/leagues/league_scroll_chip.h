#pragma once

#include "data/presets.h"
#include "engine/scene/animator.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// A league in the LeaguesSlider.
class LeagueScrollChip : public Component {
 public:
  void SetData(const data::LeaguePreset& preset, bool isActive);

  /// Sets how many chips away from the middle of the slider this one is. It fades out until it is two chips away.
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
