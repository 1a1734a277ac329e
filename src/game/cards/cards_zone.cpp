/*
 * Keeps the cards of a zone in a list, and separately a count of those displayed, which changes at
 * other times.
 */
#include "cards_zone.h"

#include "game_card.h"

namespace client {

void CardsZone::ChangeDisplayedCardCount(int delta) {
  _displayedCardCount += delta;
  UpdateCounter();
}

void CardsZone::AddCard(GameCard& card, float /*delay*/) {
  ++_version;
  // Comes before PlaceCard, because a zone may derive the pose from the card's index in the list.
  _cards.push_back(&card);
  PlaceCard(card);
}

void CardsZone::RemoveCard(GameCard& card) {
  ++_version;
  std::erase(_cards, &card);
  card.OnRemovedFromZone();
}

}  // namespace client
