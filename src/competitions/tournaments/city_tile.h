#pragma once

#include "city_information_container.h"
#include "engine/scene/animator.h"
#include "engine/ui/controls.h"

namespace client {

/// A tile that represents a city in the tournaments tab.
class CityTile : public CityInformationContainer {
 public:
  CityTile();

  void OnEnable() override;

  /// Delays the idle animation, so that the tiles don't move in sync.
  void SetAnimationDelay(float seconds) { _animationDelay = seconds; }

 protected:
  void SetupSeries(const data::SeriesProgress& progress) override;
  void SetupBets() override;

 private:
  Child<Animator> _animator{"animator"};
  Child<Button> _tile{"tile"};
  Child<Node> _continueIcon{"continueIcon"};
  Child<LocalizedText> _betLabel{"betLabel"};
  float _animationDelay = 0;
};

}  // namespace client
