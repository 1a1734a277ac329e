#pragma once

#include "engine/scene/animator.h"
#include "players/badge/trophy_container.h"

namespace client {

class GameSpecificPresetsService;

/// A card that shows a city and its trophies.
class TournamentsOfferGalleryItem : public Component {
 public:
  /// Does nothing if the client has no preset for the city.
  void SetCity(const std::string& cityId);

 private:
  Inject<PresetsService> _presets;
  Child<Text> _emoji{"photo"};
  Child<LocalizedText> _name{"name"};
  Child<TrophyContainer> _trophy1{"trophy1"};
  Child<TrophyContainer> _trophy2{"trophy2"};
  Child<TrophyContainer> _trophy3{"trophy3"};
};

/// A slideshow of all tournament cities. The background has the colours of the current city's game table.
class TournamentsOfferGallery : public Component {
 public:
  void OnEnable() override;
  void OnDisable() override { _slideshow.Kill(); }

 private:
  void UpdateCities();
  void ApplyTableColours(Box& background, const std::string& cityId) const;

  Inject<PresetsService> _presets;
  Inject<GameSpecificPresetsService> _gamePresets;
  Child<Animator> _animator{"animator"};
  Child<Box> _background1{"background1"};
  Child<Box> _background2{"background2"};
  Children<TournamentsOfferGalleryItem> _items{"items"};
  std::size_t _nextCityIndex = 0;  // the city that the first card shows after the next transition
  Motion _slideshow;
};

}  // namespace client
