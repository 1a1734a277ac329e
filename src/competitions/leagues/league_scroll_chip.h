#pragma once

#include "data/presets.h"
#include "engine/scene/animator.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// One of the leagues.
class LeagueScrollChip : public Component {
 public:
  void SetData(const data::LeaguePreset& preset, bool isActive);

  /// How far it is from the middle, where a chip is 1.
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
