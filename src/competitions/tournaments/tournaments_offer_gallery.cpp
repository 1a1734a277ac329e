#include "tournaments_offer_gallery.h"

#include "services/configs/presets_service.h"

namespace client {

void TournamentsOfferGalleryItem::SetCity(const std::string& cityId) {
  const data::CityPreset* city = _presets->TournamentPresets.GetCityPresetOrDefault(cityId);
  if (!city) {
    return;
  }
  _name->SetText(city->CityNameKey);
  _photo->SetText(city->Gallery.Photo);
  _trophy1->SetData({cityId, city->Gallery.TrophyTier1, {}});
  _trophy2->SetData({cityId, city->Gallery.TrophyTier2, {}});
  _trophy3->SetData({cityId, city->Gallery.TrophyTier3, {}});
}

/// The last card waits outside until the others make room. Then all begin anew, each with the next city.
void TournamentsOfferGallery::OnEnable() {
  constexpr float SecondsToLook = 2;
  constexpr float SecondsToPass = 0.6f;
  UpdateCities();
  _passing = Play()
                 .Wait(SecondsToLook)
                 .Then([this] { _animator->Pull("Next"); })
                 .Wait(SecondsToPass)
                 .Then([this] { UpdateCities(); })
                 .Repeat();
}

void TournamentsOfferGallery::UpdateCities() {
  const std::vector<data::CityPreset>& cities = _presets->TournamentPresets.CityPresets;
  if (cities.empty()) {
    return;
  }
  _animator->Reset();
  for (std::size_t i = 0; i < _items.size(); ++i) {
    _items[i]->SetCity(cities[(_offset + i) % cities.size()].CityId);
  }
  ++_offset;
  ShowTable(*_background1, _offset);
  ShowTable(*_background2, _offset + 1);
}

void TournamentsOfferGallery::ShowTable(Box& background, std::size_t city) const {
  const std::vector<data::CityPreset>& cities = _presets->TournamentPresets.CityPresets;
  const data::TablePreset& table = _tables->GamePresets.GetTablePreset(cities[city % cities.size()].CityId);
  background.SetFill({table.TableGlowColor, table.BackgroundColor});
}

}  // namespace client
