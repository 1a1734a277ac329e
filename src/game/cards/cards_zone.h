#pragma once

#include <vector>

#include "cards_zone_type.h"
#include "client.h"
#include "engine/scene/space.h"

namespace client {

class GameCard;

/// A place on the table that holds cards, such as a hand or the deck. Determines the poses of its cards. When a card is
/// moved, it belongs to its new zone immediately, but counts towards DisplayedCardCount only after it has landed there.
class CardsZone : public Body {
 public:
  virtual CardsZoneType ZoneType() const = 0;

  /// The cards in the order in which they were added.
  const std::vector<GameCard*>& Cards() const { return _cards; }
  int CardsCount() const { return static_cast<int>(_cards.size()); }

  /// A number that changes whenever a card is added or removed.
  int Version() const { return _version; }

  /// The number of cards that are visible in this zone. Includes cards that are about to leave, but not cards that are
  /// still flying to the zone.
  int DisplayedCardCount() const { return _displayedCardCount; }
  void ChangeDisplayedCardCount(int delta);

  /// Adds a card to this zone. The other cards make room for it after `delay` seconds.
  virtual void AddCard(GameCard& card, float delay);
  virtual void RemoveCard(GameCard& card);

  /// Sets the target pose of a card in this zone.
  virtual void PlaceCard(GameCard& card) = 0;

  /// Called if the server rejects a move of the local player, or doesn't confirm it in time. The table then moves the
  /// card back to the player's hand. Other zones do nothing, because the card has already left the table.
  virtual void RemoveUnconfirmedCard(GameCard&) {}

 protected:
  static Rotation FaceDown() { return Rotation::Around({0, 1, 0}, 180); }

  virtual void UpdateCounter() {}

  std::vector<GameCard*> _cards;

 private:
  int _displayedCardCount = 0;
  int _version = 0;
};

}  // namespace client
