#pragma once

#include "client.h"
#include "data/presets.h"
#include "data/tournaments.h"
#include "engine/ui/controls.h"

namespace client {

/// Shows the player's points in a city, and how many they need for the next trophy.
class CityProgressContainer : public Component {
 public:
  /// If there is no further trophy, the bar is full. If `maxNumberLength` is set, numbers with more characters are
  /// abbreviated.
  void SetCityProgress(const data::CityProgress& progress, std::size_t maxNumberLength = 0);

  /// Animates the bar and the number from the current points to `newPoints`. Completes one second after the animation
  /// ends.
  Task<> AnimateProgress(int newPoints, int maxPoints);

 private:
  std::string FormatPoints(int points) const;
  void ShowPoints(int points);

  Child<Text> _pointsText{"points"};
  OptionalChild<Text> _targetText{"target"};
  Child<Slider> _bar{"bar"};
  std::size_t _maxNumberLength = 0;
  int _points = 0;
};

}  // namespace client
