#pragma once

#include "client.h"
#include "engine/scene/animator.h"
#include "engine/scene/graphics.h"
#include "trophy_effect.h"

namespace data {
struct Trophy;
}  // namespace data

namespace client {

class PresetsService;

/// The trophy that a player displays next to their name.
class TrophyComponent : public Component {
 public:
  /// If the city or the tier is missing, shows the placeholder, unless the template disables it.
  void SetTrophy(const std::string& cityId, std::optional<int> trophyTier);

  /// Shows a new trophy, with an animation that replaces the old one. If `trophy` is empty, only removes the old one.
  void UpdateTrophy(const std::optional<data::Trophy>& trophy);

  void ClearTrophy() { SetTrophy("", {}); }

  const std::string& CityId() const { return _cityId; }
  std::optional<int> TrophyTier() const { return _trophyTier; }

 private:
  Inject<PresetsService> _presets;
  Inject<draw::Fonts> _pictures;
  Child<Picture> _trophyIconImage{"icon"};
  OptionalChild<Picture> _oldTrophyIconImage{"oldIcon"};
  Child<Box> _glow{"glow"};
  Child<TrophyEffect> _trophyEffect{"effect"};
  OptionalChild<Animator> _animator{"animator"};
  Setting<bool> _showPlaceholder{"showPlaceholder", true};
  std::string _cityId;
  std::optional<int> _trophyTier;
  Sprite _icon;
};

}  // namespace client
