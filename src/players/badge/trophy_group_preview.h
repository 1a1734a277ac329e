#pragma once

#include "client.h"
#include "data/presets.h"
#include "engine/ui/controls.h"

namespace client {

/// A tab that opens a city's trophies. Its icon is the city's highest trophy.
class TrophyGroupPreview : public Toggle {
 public:
  void Initialize(const data::CityPreset& city) {
    _image->SetPicture(city.Trophies.empty() ? nullptr : _pictures->FindPicture(city.Trophies.back().TrophySprite));
  }

 private:
  Inject<draw::Fonts> _pictures;
  Child<Picture> _image{"image"};
};

}  // namespace client
