#pragma once

#include "client.h"
#include "data/presets.h"
#include "engine/ui/controls.h"

namespace client {

/// A tab for the trophies of a city, with the highest one as its icon.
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
