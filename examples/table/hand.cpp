/*
 * Lays the cards of a hand along an arc. Take, Remove and Lend change the list or the lent card
 * and then call Arrange, which sets new goals for all cards but the lent one.
 */
#include "hand.h"

namespace table {

void Hand::Take(Card& card) {
  if (&card == _lent) {
    _lent = nullptr;
  } else {
    auto isBefore = [](const Card* a, const Card* b) { return a->GetFace() < b->GetFace(); };
    _cards.insert(std::ranges::upper_bound(_cards, &card, isBefore), &card);
  }
  card.Join(*this, {});
  Arrange();
}

void Hand::Remove(Card& card) {
  std::erase(_cards, &card);
  _lent = nullptr;
  Arrange();
}

void Hand::Lend(Card& card, bool keepsPlace) {
  if (_lent != &card || _keepsPlace != keepsPlace) {
    _lent = &card;
    _keepsPlace = keepsPlace;
    Arrange();
  }
}

void Hand::Arrange() {
  constexpr float radius = 1100;
  constexpr float widest = 820;
  constexpr float gap = 1.7f;  // wider than a card's own place, so that one sees it
  auto room = [this](const Card* card) { return card != _lent ? 1 : _keepsPlace ? gap : 0; };
  float count = 0;
  for (const Card* card : _cards) {
    count += room(card);
  }
  // An angle in radians. Five cards lie 124 apart, eleven only 820 / 10 = 82. The inner max keeps
  // the divisor positive for one card or none.
  float step = std::min(124.0f, widest / std::max(count - 1, 1.0f)) / radius;
  float place = -count / 2;
  int order = 0;
  for (Card* card : _cards) {
    float angle = (place + room(card) / 2) * step;
    place += room(card);
    if (card != _lent) {
      Vector position{radius * std::sin(angle), radius * (1 - std::cos(angle)), 0};
      card->SetGoal({position, Rotation::Around({0, 0, 1}, angle * 180 / std::numbers::pi_v<float>)});
      card->SetPlace(order);
    }
    ++order;
  }
}

}  // namespace table
