/*
 * Cycles the tournament cities through a row of cards. UpdateCities gives the cards consecutive
 * cities from the presets, starting at _nextCityIndex, and moves that index on by one. The
 * slideshow then alternates between firing the transition and calling UpdateCities again, which
 * resets the animator and refills the cards. The index outlives disabling, so the gallery
 * continues from there when it is enabled again.
 */
#include "tournaments_offer_gallery.h"

#include "services/configs/presets_service.h"

namespace client {

void TournamentsOfferGalleryItem::SetCity(const std::string& cityId) {
  const data::CityPreset* city = _presets->TournamentPresets.GetCityPresetOrDefault(cityId);
  if (!city) {
    return;
  }
  _name->SetText(city->CityNameKey);
  _emoji->SetText(city->Gallery.Photo);
  _trophy1->SetData({.CityId = cityId, .TrophyTier = city->Gallery.TrophyTier1});
  _trophy2->SetData({.CityId = cityId, .TrophyTier = city->Gallery.TrophyTier2});
  _trophy3->SetData({.CityId = cityId, .TrophyTier = city->Gallery.TrophyTier3});
}

/// Starts the slideshow. Each transition moves all cards by one position. They then jump back, and each shows the next
/// city, so that the player doesn't notice the jump.
void TournamentsOfferGallery::OnEnable() {
  constexpr float DisplaySeconds = 2;
  // UpdateCities resets the animator after this time, so an animation that lasts longer would be
  // cut off.
  constexpr float TransitionSeconds = 0.6f;
  UpdateCities();
  _slideshow = Play()
                   .Wait(DisplaySeconds)
                   .Then([this] { _animator->Fire("Next"); })
                   .Wait(TransitionSeconds)
                   .Then([this] { UpdateCities(); })
                   .Repeat();
}

void TournamentsOfferGallery::UpdateCities() {
  const std::vector<data::CityPreset>& cities = _presets->TournamentPresets.CityPresets;
  if (cities.empty()) {
    return;
  }
  // The index grows without wrapping, and the modulo wraps it here: with 5 cities, index 6 gives
  // city 1.
  auto cityIdAt = [&](std::size_t index) -> const std::string& { return cities[index % cities.size()].CityId; };
  std::size_t firstCity = _nextCityIndex;
  ++_nextCityIndex;
  _animator->Reset();
  for (std::size_t i = 0; i < _items.size(); ++i) {
    _items[i]->SetCity(cityIdAt(firstCity + i));
  }
  // The second card is the middle one. After the next update, _background1 takes the colours that
  // _background2 has now, so the reset doesn't change the visible colours.
  std::size_t middleCity = firstCity + 1;
  ApplyTableColours(*_background1, cityIdAt(middleCity));
  ApplyTableColours(*_background2, cityIdAt(middleCity + 1));  // fades in during the transition
}

void TournamentsOfferGallery::ApplyTableColours(Box& background, const std::string& cityId) const {
  const data::TablePreset& table = _gamePresets->GamePresets.GetTablePreset(cityId);
  background.SetFill({table.TableGlowColor, table.BackgroundColor});
}

}  // namespace client
