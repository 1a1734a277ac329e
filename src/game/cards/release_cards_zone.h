#pragma once

#include "cards_zone.h"

namespace client {

/// The discard pile. Cards are thrown onto it, each a little otherwise, but in a game always in the same way.
class ReleaseCardsZone : public CardsZone {
 public:
  CardsZoneType ZoneType() const override { return CardsZoneType::Release; }

  /// Counts for the cards that come from now on.
  void RegenerateSeed(const std::string& gameId);

  void PlaceCard(GameCard& card) override;

 private:
  Setting<Point> _area{"area", {60, 110}};
  Setting<float> _mostTurn{"mostTurn", 13};
  Setting<float> _cardThickness{"cardThickness", 1.6f};
  int _seed = 0;
};

}  // namespace client
