/*
 * Builds a displayed trophy from a city and a tier, which must come together.
 */
#include "player_profile_data.h"

#include "engine/core/log.h"

namespace data {

PlayerTrophy::PlayerTrophy(std::string cityId, std::optional<int> trophyTier) {
  bool hasCity = !cityId.empty();
  if (hasCity != trophyTier.has_value()) {
    core::LogError("Invalid state of player trophy: {0}, {1}", cityId,
                   trophyTier ? std::to_string(*trophyTier) : std::string());
    // Both members keep their defaults, so IsEquipped() returns false.
    return;
  }
  CityId = std::move(cityId);
  TrophyTier = trophyTier;
}

}  // namespace data
