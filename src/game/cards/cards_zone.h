#pragma once

#include <vector>

#include "cards_zone_type.h"
#include "client.h"
#include "engine/scene/space.h"

namespace client {

class GameCard;

/// A place on the table that holds cards. It tells them where to lie; how they get there is up to them. A card belongs
/// to its new zone as soon as it is sent there, and one sees it there when it has landed.
class CardsZone : public Body {
 public:
  virtual CardsZoneType ZoneType() const = 0;

  /// In the order in which they have come.
  const std::vector<GameCard*>& Cards() const { return _cards; }
  int CardsCount() const { return static_cast<int>(_cards.size()); }

  /// Is another number whenever cards have come or gone.
  int Version() const { return _version; }

  /// How many cards one sees here. Some of them may be about to leave, and others are still on their way.
  int ApparentCardCount() const { return _apparentCardCount; }
  void ChangeApparentCardCount(int by);

  /// The other cards make room after so many seconds.
  virtual void AddCard(GameCard& card, float delay);
  virtual void RemoveCard(GameCard& card);

  /// Tells a card of its own where it belongs.
  virtual void PlaceCard(GameCard& card) = 0;

  /// Gives a card that the server does not know here back to the player.
  virtual void RemoveUnconfirmedCard(GameCard&) {}

 protected:
  virtual void OnApparentCardCountChanged() {}

  std::vector<GameCard*> _cards;

 private:
  int _apparentCardCount = 0;
  int _version = 0;
};

}  // namespace client
