#pragma once

#include "cards_zone.h"

namespace client {

/// The discard pile. Each card has a random position and angle, which stay the same if the table of this game is
/// rebuilt.
class ReleaseCardsZone : public CardsZone {
 public:
  CardsZoneType ZoneType() const override { return CardsZoneType::Release; }

  /// Affects only cards that are added afterwards.
  void RegenerateSeed(const std::string& gameId);

  void PlaceCard(GameCard& card) override;

 private:
  Setting<Point> _scatterSize{"area", {60, 110}};
  Setting<float> _maxRotation{"maxRotation", 13};
  Setting<float> _cardThickness{"cardThickness", 1.6f};
  int _seed = 0;
};

}  // namespace client
