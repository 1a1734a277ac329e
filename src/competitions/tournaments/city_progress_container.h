#pragma once

#include "client.h"
#include "data/presets.h"
#include "data/tournaments.h"
#include "engine/ui/controls.h"

namespace client {

/// How many points the player has in a city, and how many bring the next trophy.
class CityProgressContainer : public Component {
 public:
  /// The bar is full when there is no further trophy. A maximal length of 0 leaves numbers as they are.
  void SetCityProgress(const data::CityProgress& progress, std::size_t maxLength = 0);

  /// Counts on from what is shown, and ends a moment after that.
  Task<> AnimateProgress(int newPoints, int maxPoints);

 private:
  void ShowPoints(int points);

  Child<Text> _pointsText{"points"};
  OptionalChild<Text> _target{"target"};
  Child<Slider> _bar{"bar"};
  std::size_t _maxLength = 0;
  int _points = 0;
};

}  // namespace client
