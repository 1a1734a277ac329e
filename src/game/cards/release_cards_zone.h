#pragma once

#include "cards_zone.h"

namespace client {

/// The discard pile. The cards lie at random positions and angles, which stay the same if the table is rebuilt during a
/// game.
class ReleaseCardsZone : public CardsZone {
 public:
  CardsZoneType ZoneType() const override { return CardsZoneType::Release; }

  /// Chooses the random positions for cards that are added afterwards. The same game always gets the same positions.
  void RegenerateSeed(const std::string& gameId);

  void PlaceCard(GameCard& card) override;

 private:
  Setting<Point> _scatterSize{"area", {60, 110}};
  Setting<float> _maxRotation{"maxRotation", 13};
  Setting<float> _cardThickness{"cardThickness", 1.6f};
  int _seed = 0;
};

}  // namespace client
