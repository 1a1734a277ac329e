#pragma once

#include "engine/scene/animator.h"
#include "players/badge/trophy_container.h"

namespace client {

class GameSpecificPresetsService;

/// A city as a card, with its trophies.
class TournamentsOfferGalleryItem : public Component {
 public:
  /// Stays as it is if the client does not know how the city looks.
  void SetCity(const std::string& cityId);

 private:
  Inject<PresetsService> _presets;
  Child<Text> _photo{"photo"};
  Child<LocalizedText> _name{"name"};
  Child<TrophyContainer> _trophy1{"trophy1"};
  Child<TrophyContainer> _trophy2{"trophy2"};
  Child<TrophyContainer> _trophy3{"trophy3"};
};

/// Lets all cities pass, one after the other, over the felt of their tables.
class TournamentsOfferGallery : public Component {
 public:
  void OnEnable() override;
  void OnDisable() override { _passing.Kill(); }

 private:
  void UpdateCities();
  void ShowTable(Box& background, std::size_t city) const;

  Inject<PresetsService> _presets;
  Inject<GameSpecificPresetsService> _tables;
  Child<Animator> _animator{"animator"};
  Child<Box> _background1{"background1"};
  Child<Box> _background2{"background2"};
  Children<TournamentsOfferGalleryItem> _items{"items"};
  std::size_t _offset = 0;  // of the first card
  Motion _passing;
};

}  // namespace client
