#pragma once

#include "card.h"

namespace table {

/// The own cards: a sorted fan, which keeps a place open for a card that is held over it.
class Hand : public Body {
 public:
  bool Has(const Card& card) const { return std::ranges::find(_cards, &card) != _cards.end(); }
  const std::vector<Card*>& Cards() const { return _cards; }

  /// Takes a card, wherever it is, or one of its own back that was held.
  void Take(Card& card);
  void Remove(Card& card);

  /// Lets a finger have one of the cards.
  void Lend(Card& card, bool keepsPlace);

 private:
  void Arrange();

  std::vector<Card*> _cards;
  Card* _lent = nullptr;
  bool _keepsPlace = false;
};

}  // namespace table
